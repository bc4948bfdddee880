export const onBackKey = (handler: () => boolean) => {
  const listener = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.isComposing || !handler()) return;
    event.preventDefault();
    event.stopPropagation();
  };
  document.addEventListener('keydown', listener, true);
  return () => document.removeEventListener('keydown', listener, true);
};
