const escaped = (text: string) => text.replace(/[&<]/g, (character) => `&#${character.charCodeAt(0)};`);

/** What a new window shows until its own page is painted. It loads nothing, so that it shows at once. */
export const startPage = (title: string) => `<!doctype html>
<meta charset="utf-8" />
<title>${escaped(title)}</title>
<style>
  body {
    display: grid;
    place-items: center;
    height: 100vh;
    margin: 0;
    background: #263c5d;
    color: #fff;
    font: 20px Roboto, system-ui, sans-serif;
  }
</style>
${escaped(title)}`;
