// On a click, which requestDevice requires, sends the chosen device's name or the error's text to
// the shell.
document.querySelector('button').addEventListener('click', async () => {
  const chosen = await navigator.bluetooth.requestDevice({ acceptAllDevices: true }).then(({ name }) => name, String);
  globalThis._windowMessages.send('chosen', chosen);
});
