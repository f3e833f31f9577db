export type ConfirmDialogOptions = {
  title: string;
  message: string;
  confirmLabel: string;
  /** Left out for a plain notice with one button. */
  cancelLabel?: string;
  destructive?: boolean;
};
