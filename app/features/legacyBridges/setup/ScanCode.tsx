/*
 * Turns a scanned code into the parameters of the next setup step. Without a current project and
 * group there is nothing to add a bridge to, so the scanner isn't shown.
 */
import { StyleSheet, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { replace } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { BridgeScanner } from '#/features/bridges';
import { useCurrentProject } from '../projects/currentProject';
import { NoProject } from '../projects/NoProject';
import { readLabel } from './readLabel';

/** Scans the code of a wireless bridge that is to be added to the current group, and begins its setup. */
export default function ScanCode() {
  const t = I18n.t;
  const { project, group } = useCurrentProject();
  useHeader({ title: t('netBridgeMng.scanConfig'), subtitle: group && `${project?.networkName} | ${group.groupName}` });
  if (!project || !group) return <NoProject />;
  return (
    <View style={styles.page}>
      <BridgeScanner
        openerFor={(code, types) => {
          const bridge = readLabel(code, types);
          // Other codes give undefined instead of an opener. For a bridge, the next step replaces
          // the scanner, so going back skips it.
          return bridge && (() => replace('NetBrideManage', bridge));
        }}
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, overflow: 'hidden' } });
