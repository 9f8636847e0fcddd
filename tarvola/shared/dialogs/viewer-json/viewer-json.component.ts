/*
 * Shows a value as a foldable JSON tree in a dialog, accepting either JSON text or a value that is
 * already parsed.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { CardComponent } from '../../components/card/card.component';
import { DialogContent } from '../../dialog/dialog-content';
import { JsonNodeComponent } from './json-node.component';

/** Text that is not JSON is shown as the text it is. */
function parseIfText(json: unknown): unknown {
  try {
    // Only one level is parsed: the text {"a":1} becomes an object, while a string inside it that
    // holds JSON stays a string.
    return typeof json === 'string' ? JSON.parse(json) : json;
  } catch {
    return json;
  }
}

@Component({
  selector: 'quillmark-viewer-json',
  imports: [CardComponent, JsonNodeComponent],
  templateUrl: './viewer-json.component.html',
  styleUrl: './viewer-json.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewerJsonComponent extends DialogContent<{ json: unknown }> {
  protected readonly value = parseIfText(this.data.json);
}
