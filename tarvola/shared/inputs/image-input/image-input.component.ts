import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  input,
  output,
  signal,
  viewChild,
  type WritableSignal,
} from '@angular/core';

interface ChosenImage {
  file: File;
  /** A data address, once the file has been read. */
  preview: WritableSignal<string | undefined>;
}

/** Previews of the chosen image files. The host opens the chooser with `triggerFileInput`. */
@Component({
  selector: 'quillmark-image-input',
  templateUrl: './image-input.component.html',
  styleUrl: './image-input.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ImageInputComponent {
  readonly disabled = input(false, { transform: booleanAttribute });

  /** The whole list, after every change. */
  readonly imagesSelected = output<File[]>();

  protected readonly images = signal<ChosenImage[]>([]);
  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  triggerFileInput(): void {
    if (!this.disabled()) {
      this.chooser().nativeElement.click();
    }
  }

  protected onFilesSelected(chooser: HTMLInputElement): void {
    const added = Array.from(chooser.files ?? [], (file) => this.withPreview(file));
    // Otherwise choosing the same file again would raise no event.
    chooser.value = '';
    if (added.length > 0) {
      this.setImages([...this.images(), ...added]);
    }
  }

  protected removeImage(position: number): void {
    this.setImages(this.images().toSpliced(position, 1));
  }

  private setImages(images: ChosenImage[]): void {
    this.images.set(images);
    this.imagesSelected.emit(images.map((image) => image.file));
  }

  private withPreview(file: File): ChosenImage {
    const preview = signal<string | undefined>(undefined);
    const reader = new FileReader();
    reader.addEventListener('load', () => preview.set(String(reader.result)));
    reader.readAsDataURL(file);
    return { file, preview };
  }
}
