import { useEffect, useRef } from 'react';
import { CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { useWrite } from '#/core/changes/useWrite';
import { useIsInFront } from '#/core/inFront';
import { I18n } from '#/core/text/I18n';
import { typesFor } from '#/features/appPages';
import type { DeviceType } from '#/services/cloud/deviceTypes';

type Props = {
  /** Returns what to do with a code, or undefined if it isn't a bridge's. `types`: the models that the cloud knows. */
  openerFor: (code: string, types: Record<string, DeviceType>) => (() => void) | undefined;
};

/**
 * Scans the code on a wireless bridge, and opens the next page for it. If the code isn't a bridge's, tells the user so.
 */
export function BridgeScanner({ openerFor }: Props) {
  const t = I18n.t;
  const isFocused = useIsInFront();
  /** The camera reports a code again and again. */
  const isHandlingCode = useRef(false);
  useEffect(() => {
    if (isFocused) isHandlingCode.current = false;
  }, [isFocused]);

  /** Opens the next page for a scanned code. If the code isn't a bridge's, tells the user so. */
  const readCode = useWrite(
    async (code: string) => ({ open: openerFor(code, await typesFor(code)) }),
    [],
    ({ open }) => {
      if (open) return open();
      const acceptNextCode = () => {
        isHandlingCode.current = false;
      };
      ask({
        title: t('addDevice.scanFailed'),
        message: t('netBridgeMng.codeOfNoBridge'),
        buttons: [{ text: t('common.confirm'), onPress: acceptNextCode }],
        cancelable: false,
      });
    },
  );
  const onCode = (code: string) => {
    if (isHandlingCode.current || !code) return;
    isHandlingCode.current = true;
    readCode.run(code);
  };
  return (
    <CommonCamera
      _onBarCodeRead={({ data }) => onCode(data)}
      Extraprops={{ desc: t('netBridgeMng.putQrCodeBehind'), paused: !isFocused }}
    />
  );
}
