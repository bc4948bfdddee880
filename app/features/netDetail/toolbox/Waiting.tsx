import { LoadingBox } from '#/components/overlay/LoadingBox';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { bareDialog } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/** Covers the page while a tool reads or changes something. */
export function Waiting({ onStop }: { onStop?: () => void }) {
  const text = I18n.t('NetInfoDetail.loadingData');
  return (
    <ModalSheet
      isOpen
      backdropPressToClose={false}
      backButtonClose={!!onStop}
      onDismiss={onStop}
      label={text}
      style={bareDialog}
    >
      <LoadingBox text={text} onStop={onStop} />
    </ModalSheet>
  );
}
