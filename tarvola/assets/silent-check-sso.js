// A file of its own, because the content security policy forbids inline scripts.
parent.postMessage(location.href, location.origin);
