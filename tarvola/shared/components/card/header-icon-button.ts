/** A value, or a signal or getter that gives it. */
export type MaybeReactive<Value> = Value | (() => Value);

export interface HeaderIconButton {
  /** Also identifies the button within its list. */
  icon: string;
  onClick: (event: MouseEvent) => void;
  hoverText?: MaybeReactive<string>;
  disabledHoverText?: MaybeReactive<string>;
  isDisabled?: () => boolean;
  doHide?: MaybeReactive<boolean>;
  /** "primary" (the default), "accent", "warn" or a CSS colour. */
  color?: string;
}

export function currentValue<Value extends string | boolean>(value?: MaybeReactive<Value>): Value | undefined {
  return typeof value === 'function' ? value() : value;
}
