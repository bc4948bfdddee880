import { ScreenHeader } from './ScreenHeader';

type Props = { back?: unknown; options: { title?: string; wide?: boolean } };

const neverChanges = () => () => {};

/**
 * The navigator's default header, shown until the screen has called `useHeader`, so that the page doesn't jump. Both draw
 * a `ScreenHeader`: “Back” stays the same button, and a press on it counts while the screen is just appearing.
 */
export const DefaultHeader = ({ back: canGoBack, options: { title = '', wide } }: Props) => {
  const headerOptions = { title, wide };
  return <ScreenHeader source={{ get: () => headerOptions, subscribe: neverChanges }} canGoBack={!!canGoBack} />;
};
