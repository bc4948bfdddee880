import { Component, type ReactElement, type ReactNode, useDeferredValue, useState } from 'react';
import { InFrontProvider } from '#/core/inFront';
import { LoadingFace } from '#/core/lazyScreen';
import { navigationRef } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { Coming } from './Coming';
import { Failure } from './Failure';
import { Frame } from './Frame';
import { Screen } from './Screen';

type Props = { children: ReactNode };

/** Catches a screen's errors, so that other screens stay. */
export class ErrorBoundary extends Component<Props, { failed?: Error }> {
  state: { failed?: Error } = {};
  static getDerivedStateFromError = (failed: Error) => ({ failed });
  componentDidCatch(error: Error) {
    console.log('a screen failed', error);
  }
  render() {
    const { failed } = this.state;
    if (!failed) return this.props.children;
    return (
      <Screen centred>
        <Failure
          title={I18n.t('common.errorOccur')}
          error={failed}
          onRetry={() => this.setState({ failed: undefined })}
        />
      </Screen>
    );
  }
}

/**
 * Answers a press at once: a new screen shows its header in the first frame, and its content as soon as it is drawn. On
 * a slow phone a skeleton stands there until then, also while the screen's code is loading. The application's first
 * screen answers no press, and is drawn as a whole.
 */
function AfterHeader({ wide, children }: Props & { wide?: boolean }) {
  const isHeaderDrawn = useDeferredValue(true, !navigationRef.isReady());
  const [coming] = useState(() => <Coming openedAt={Date.now()} wide={wide} />);
  return <LoadingFace value={coming}>{isHeaderDrawn ? children : coming}</LoadingFace>;
}

/** `wide`: the page uses the whole width. */
type LayoutProps = { options: { title?: string; wide?: boolean }; children: ReactElement };

/**
 * For the `screenLayout` of a navigator: its screens fail one by one, and show a skeleton while their code is loading.
 */
export const screenLayout = ({ options, children }: LayoutProps) => (
  <Frame>
    <ErrorBoundary>
      <InFrontProvider>
        <AfterHeader wide={options.wide}>{children}</AfterHeader>
      </InFrontProvider>
    </ErrorBoundary>
  </Frame>
);
