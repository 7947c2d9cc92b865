const pressedBy = ({ target }: Event): Element | null =>
  (target as Element).closest('button, a, input, select, label, [role="option"]');

/**
 * Whoever double-clicks means what lies under the pointer at the first click. The second one must not press a button of
 * what that has opened: "Update now" of a device's page, or "Reset" of a question. Beside its buttons it would take the
 * focus away from them. Nor does Enter press anything for as long as it is held: it would close what it has opened.
 */
export function ignoreStrayClicks(document: Document): void {
  let first: Element | null = null;
  let isStray = false;

  const onPress = (event: MouseEvent) => {
    const pressed = pressedBy(event);
    if (event.detail <= 1) first = pressed;
    isStray = event.detail > 1 && pressed !== first;
    if (isStray) stop(event);
  };
  // Nothing else tells of a press on a button that is disabled; the next one may find it enabled.
  const onPointer = (event: Event) => {
    const pressed = pressedBy(event);
    if (pressed?.matches(':disabled')) first = pressed;
  };
  const onClick = (event: MouseEvent) => {
    if (isStray && event.detail > 1) stop(event);
  };
  const onKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && event.repeat && !(event.target as Element).matches('textarea')) stop(event);
  };
  document.addEventListener('pointerdown', onPointer, { capture: true });
  document.addEventListener('mousedown', onPress, { capture: true });
  document.addEventListener('click', onClick, { capture: true });
  document.addEventListener('keydown', onKey, { capture: true });
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}
