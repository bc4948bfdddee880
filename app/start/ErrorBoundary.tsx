import { Component, type ReactNode } from 'react';
import { Failure } from '#/components/screen/Failure';
import { I18n } from '#/core/text/I18n';

type Props = { children: ReactNode };

/** A screen that fails takes no other with it. */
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
      <Failure
        title={I18n.t('common.errorOccur')}
        message={failed.message}
        onRetry={() => this.setState({ failed: undefined })}
      />
    );
  }
}
