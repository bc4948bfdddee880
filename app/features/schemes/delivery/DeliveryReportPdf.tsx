import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { LoadingBox } from '#/components/overlay/LoadingBox';
import { tell } from '#/components/overlay/tell';
import { Empty } from '#/components/screen/Empty';
import { Screen } from '#/components/screen/Screen';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { useIsInFront } from '#/core/inFront';
import { navigate, type ScreenProps } from '#/core/navigation';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { mayWrite } from '#/model/share/isShared';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { openLink } from '#/platform/links';
import type { UnsavedReport } from './edit/reportForm';
import { reportKey } from './edit/reportParts';
import { FootTool } from './FootTool';
import { makeReport } from './makeReport';
import { PdfView } from './pdf/PdfView';
import { ShareReport } from './ShareReport';

const t = I18n.t;

/** Makes one report for each visit, and another one when the user returns from the editor after a change. */
const useReport = (network: NetworkRecord) =>
  useQuery({
    queryKey: reportKey(network),
    queryFn: ({ signal }) => makeReport(network, signal),
    enabled: useIsInFront(),
    staleTime: Number.POSITIVE_INFINITY,
    gcTime: 0,
  });

/**
 * Has the cloud make the report on a finished network, and shows it as the customer gets it. The user can edit it,
 * share it and, in the international edition, open it in the browser. If there is no report, says why and offers to try
 * again.
 */
export default function DeliveryReportPdf({ route }: ScreenProps<'DeliveryReportPdf'>) {
  const { network } = route.params;
  useHeader({ title: t('deliveryReport.title'), subtitle: network.networkName });
  const { data: report, error, isFetching, refetch: refreshDeliveryReportPdf } = useReport(network);
  const [isSharing, setSharing] = useState(false);
  /** The user has found the editor, so that the tip about it can go. */
  const [hasClickEdit, setClickEdit] = useState(false);
  const unsaved = useRef<UnsavedReport>({}).current;
  const isIntl = Constant.isIntlVersion();

  const edit = () => {
    if (mayWrite(network) === false) return tell('common.notice', t('projectV2.onlyReadSharedProject'));
    setClickEdit(true);
    navigate('EditDeliveryReportPdf', { network, unsaved });
  };
  if (isFetching) {
    return (
      <Screen scroll={false} style={styles.middle}>
        <LoadingBox text={t('deliveryReport.generatingReport')} />
      </Screen>
    );
  }
  if (error || !report) {
    return (
      <Screen>
        <Empty
          icon="kong"
          title={t('deliveryReport.generateReportFailTryLater')}
          text={reasonOf(error)}
          action={t('common.retry')}
          onAction={() => void refreshDeliveryReportPdf()}
        />
      </Screen>
    );
  }

  const share = () => setSharing(true);
  const exportReport = () => {
    openLink(report.url).catch(() => toast.showCenterTips(t('deliveryReport.failedToExport'), 3000));
  };
  const foot = isIntl
    ? [
        <FootTool key="edit" icon="bianji" label={t('common.edit')} onPress={edit} />,
        <FootTool key="share" icon="share" label={t('deliveryReport.putCustomor')} onPress={share} />,
        <FootTool key="export" icon="hulianwang" label={t('deliveryReport.openInBrowser')} onPress={exportReport} />,
      ]
    : [
        <Button key="edit" onPress={edit}>
          {t('common.edit')}
        </Button>,
        <Button key="share" type="primary" onPress={share}>
          {t('deliveryReport.putCustomor')}
        </Button>,
      ];
  return (
    <Screen scroll={false} foot={foot}>
      <PdfView key={report.id} path={report.path} />
      {isIntl || hasClickEdit ? null : (
        <View role="status" style={styles.tip}>
          <Text style={styles.words}>{t('deliveryReport.addMonitorTip')}</Text>
          <View style={styles.arrow} />
        </View>
      )}
      <ShareReport isOpen={isSharing} onClosed={() => setSharing(false)} network={network} report={report} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center', padding: space.l },
  tip: {
    position: 'absolute',
    left: space.l,
    bottom: space.m,
    maxWidth: 260,
    paddingHorizontal: space.m,
    paddingVertical: space.s,
    borderRadius: radius.input,
    backgroundColor: Colors.text1,
    ...shadow.raised,
  },
  words: { ...type.text, color: Colors.bg3 },
  /** Points at the button below it. */
  arrow: {
    position: 'absolute',
    left: 64,
    bottom: -5,
    width: 12,
    height: 12,
    backgroundColor: Colors.text1,
    transform: [{ rotate: '45deg' }],
  },
});
