import { back } from '#/core/navigation';
import { HeaderBar } from './HeaderBar';

type Props = { back?: unknown; options: { title?: string; wide?: boolean } };

/** The navigator's default header, shown until the screen has called `useHeader`, so that the page doesn't jump. */
export const DefaultHeader = ({ back: canGoBack, options }: Props) => (
  <HeaderBar title={options.title ?? ''} wide={options.wide} onBack={canGoBack ? () => back() : undefined} />
);
