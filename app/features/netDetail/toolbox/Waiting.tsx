import { useEffect, useState } from 'react';
import { Text } from 'react-native';
import { Button } from '#/components/kit/Button';
import { LoadingBox } from '#/components/overlay/LoadingBox';
import { ModalSheet } from '#/components/overlay/ModalSheet';
import { bareDialog, type } from '#/components/theme';
import { I18n } from '#/core/text/I18n';

/** Most answers come sooner. */
const PATIENCE = 2000;

/** Stands above the page while a tool asks or changes something. */
export function Waiting({ onStop }: { onStop?: () => void }) {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);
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
      <LoadingBox
        text={
          <>
            <Text style={type.text}>{text}</Text>
            {isLong && onStop ? (
              <Button size="middle" onPress={onStop}>
                {I18n.t('common.cancel')}
              </Button>
            ) : null}
          </>
        }
      />
    </ModalSheet>
  );
}
