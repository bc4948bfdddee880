import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { CommonCamera } from '#/components/network/CommonCamera';
import { ask } from '#/components/overlay/ask';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useWrite } from '#/core/useWrite';
import { getNimboAllDeviceTypeMap } from '#/services/cloud/deviceTypes';
import { useCurrentProject } from '../projects/currentProject';
import { NoProject } from '../projects/NoProject';
import { readLabel } from './readLabel';

/** Reads the code on a bridge that is to be added. */
export default function ScanCode() {
  const t = I18n.t;
  const { project, group } = useCurrentProject();
  useHeader({ title: t('netBridgeMng.scanConfig'), subtitle: group && `${project?.networkName} | ${group.groupName}` });
  const isFocused = useIsFocused();
  /** The camera reports a code again and again. */
  const isReading = useRef(false);
  useEffect(() => {
    if (isFocused) isReading.current = false;
  }, [isFocused]);

  const read = useWrite(
    async (code: string) => ({ bridge: readLabel(code, await getNimboAllDeviceTypeMap()) }),
    [],
    ({ bridge }) => {
      if (bridge) return replace('NetBrideManage', bridge);
      const again = () => {
        isReading.current = false;
      };
      ask({
        title: t('addDevice.scanFailed'),
        message: t('netBridgeMng.codeOfNoBridge'),
        buttons: [{ text: t('common.confirm'), onPress: again }],
        cancelable: false,
      });
    },
  );
  const onCode = (code: string) => {
    if (isReading.current || !code) return;
    isReading.current = true;
    read.run(code);
  };
  if (!project || !group) return <NoProject />;
  return (
    <View style={styles.page}>
      <CommonCamera
        _onBarCodeRead={({ data }) => onCode(data)}
        Extraprops={{ desc: t('netBridgeMng.putQrCodeBehind'), paused: !isFocused }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, overflow: 'hidden' } });
