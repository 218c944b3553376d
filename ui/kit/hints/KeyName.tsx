/**
 * The name of a key or a gamepad's button inside a control. It is drawn and not written, because a control is named by
 * what it does, and every text in it would have to be part of that name.
 */
export const KeyName = ({ text }: { text: string }) => <span aria-hidden className="kit-key-name" data-key={text} />
