// A deployment serves its own version of this file, made from env.template, to name its servers.
window.env = window.env || {};
