import { back } from '#/core/navigation';
import { HeaderBar } from './HeaderBar';

type Props = { back?: unknown; options: { title?: string } };

/** For the navigator's own options: stands until a screen has named itself, so that nothing jumps then. */
export const DefaultHeader = ({ back: canGoBack, options }: Props) => (
  <HeaderBar title={options.title ?? ''} onBack={canGoBack ? () => back() : undefined} />
);
