/**
 * Holds the one shadow root in which everything above the page is drawn. The first `addOverlay`
 * creates it with its style sheet and later calls reuse it; callers show and remove their elements
 * themselves.
 */
const styles = `
  [role='menu'] { position: fixed; inset: auto; margin: 0; padding: 4px 0; min-width: 160px; max-height: 90vh;
    border: 1px solid #c9ced6; border-radius: 6px; background: #fff; color: #1c2430; box-shadow: 0 4px 14px #0003;
    font: 13px/26px Roboto, system-ui, sans-serif; user-select: none; cursor: default; }
  [role='menuitem'] { padding: 0 20px; white-space: nowrap; }
  [role='menuitem'].active { background: #e6ebf2; }
  [aria-disabled='true'] { color: #9099a6; }
  hr { margin: 4px 0; border: 0; border-top: 1px solid #e0e3e8; }
  dialog { padding: 0; border: 0; outline: 0; }
  dialog::backdrop { background: #0002; }
  progress { position: fixed; inset: 0 0 auto; z-index: 2147483647; width: 100%; height: 4px; accent-color: #00796b; }
`;

let root: ShadowRoot | undefined;

/** Adds an element above the page, out of reach of the page's styles. */
export function addOverlay<Tag extends keyof HTMLElementTagNameMap>(tag: Tag): HTMLElementTagNameMap[Tag] {
  if (!root) {
    // The root must stay open: the menu looks for itself in `composedPath` from a window listener,
    // and a closed root would hide it there.
    root = document.createElement('window-overlay').attachShadow({ mode: 'open' });
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(styles);
    root.adoptedStyleSheets = [sheet];
  }
  // Attaches the host again if the page has removed it.
  if (!root.host.isConnected) document.documentElement.append(root.host);
  return root.appendChild(document.createElement(tag));
}
