import { inject } from '@angular/core';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';

/** Base of a component that is shown in a dialog. Its two types check the `data` and `afterConfirm` of its openers. */
export abstract class DialogContent<Data = undefined, Result = never> {
  readonly data = inject<Data>(MAT_DIALOG_DATA);
  protected readonly dialogRef = inject<MatDialogRef<unknown>>(MatDialogRef);

  /** No result, or false, counts as cancel. */
  close(result?: Result | false): void {
    this.dialogRef.close(result);
  }
}

export type DialogDataOf<Content> = Content extends DialogContent<infer Data, infer _Result> ? Data : unknown;

export type DialogResultOf<Content> =
  Content extends DialogContent<infer _Data, infer Result> ? Exclude<Result, false | null | undefined> : unknown;
