import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { WanConfigForm } from '#/components/network/WanConfigForm';
import { ask } from '#/components/overlay/ask';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import { goBackToPage, rootRoutes } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { back } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import type { WanConfig } from '#/model/wan/WanConfig';
import { askToChangeLines } from './askToChangeLines';
import { comesOnline } from './comesOnline';
import { hasNoRouter, readGatewaySettings } from './gatewayConfig';
import { configOf, isSameConfig, type LineSurroundings, lineFault } from './lines';
import { SaveFoot } from './SaveFoot';
import { saveFirstLine } from './saveFirstLine';
import { useVlanRanges } from './vlanRanges';

type Props = ScreenProps<'EditNetAccount'>;
type LineSettings = LineSurroundings & { line: WanConfig };

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.networkType'),
  subtitle: params.network.networkName,
});

/** Reads how the network's main device connects to the Internet, and shows a form for it. */
export default function EditNetAccount({ route }: Props) {
  const { network, fromNimbo = false } = route.params;
  useHeader(headOf(route));
  const query = useRead<LineSettings>(['line', network.lnid, route.key], async () => {
    const target = { network, fromNimbo, isMain: true };
    const { network: ports, wantag } = await readGatewaySettings(target, ['network', 'wantag']);
    const [line] = ports.wan ?? [];
    if (!line?.proto) throw new Error(I18n.t('sceneConfig.notCommandReturned'));
    const mayTag = wantag && Constant.isIntlVersion();
    // The line's VLAN tag must differ from the VLANs of the Wi-Fis.
    const { wireless } = mayTag ? await readGatewaySettings(target, ['wireless']) : {};
    return { line: configOf(line), lan: ports.lan, wireless, mayTag };
  });
  return (
    <ReadingScreen query={query} failure={I18n.t('createNet.notGetConfigInfo')}>
      {(settings) => <LineForm route={route} settings={settings} />}
    </ReadingScreen>
  );
}

const protocolNames: Record<string, string> = {
  pppoe: 'createNet.changeNetTypeAccount',
  dhcp: 'createNet.changeNetTypeIp',
  static: 'createNet.changeStaticIp',
};

/** Whether a new network is being set up, which continues on the page below. */
const isInWizard = () => !!rootRoutes().at(-2)?.routeName.startsWith('CreateNetSuccess');

/**
 * Shows a form for how the network's main device connects to the Internet: with an account, or with an automatic or
 * fixed address. After saving, it says whether the device has come online.
 */
function LineForm({ route, settings }: { route: Props['route']; settings: LineSettings }) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  const [{ line: firstLine, ...surroundings }] = useState(settings);
  const [before, setBefore] = useState(firstLine);
  const [line, setLine] = useState(before);
  // `base`: what the device may have now, also after a save without an answer.
  const { base, noteTry } = useFormBaseline(line, before);
  const [isChecked, setChecked] = useState(false);
  const fault = lineFault([line], { ...surroundings, vlans: useVlanRanges(network) });

  const [saveFault, setSaveFault] = useState<string>();
  /**
   * Sends the settings of the Internet line, checks whether the device comes online, and closes the form. If the device
   * has just become the network's router, the form closes only after the user has confirmed that; if it isn't online
   * then, he stays here to correct the line.
   */
  const save = useWrite(
    async () => {
      noteTry();
      trackEvent(eventRecords.ChangeNetSet, t(protocolNames[line.proto ?? ''] ?? 'common.unknow'), {
        network,
        fromNimbo,
      });
      const target = { network, fromNimbo };
      const { isRouterNow } = await saveFirstLine(target, line, base, !!surroundings.mayTag);
      return { isRouterNow, isOnline: await comesOnline(target), savedLine: line };
    },
    [],
    ({ isRouterNow, isOnline, savedLine }) => {
      if (!isOnline) tell('createNet.configWANSuccess', t('createNet2.notOnline'));
      else if (!isRouterNow) toast.success(t('createNet.configOk'));
      if (!isRouterNow) return back(route);
      // The line may have to be corrected.
      if (!isOnline) return setBefore(savedLine);
      ask({
        title: t('common.notice'),
        message: t('createNet.modConfigDealing'),
        buttons: [
          {
            text: t('common.confirm'),
            onPress: () => (isInWizard() ? back(route) : goBackToPage(undefined, 'HomeTabs')),
          },
        ],
        cancelable: false,
      });
    },
    { name: `line ${network.lnid}`, setFault: setSaveFault },
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const isChanged = !isSameConfig(line, base);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !lookOnly && !save.isBusy) });

  const onSave = () => {
    setChecked(true);
    const isNewRouter = !fromNimbo && hasNoRouter(network) && base.proto === 'dhcp' && line.proto !== 'dhcp';
    if (!fault) askToChangeLines(fromNimbo, save.run, isNewRouter ? [t('createNet.becomesRouter')] : []);
  };
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <SaveFoot
            fault={(isChecked ? fault : undefined) ?? saveFault}
            note={t('createNet.changeLineNote')}
            isBusy={save.isBusy}
            disabled={!isChanged}
            onSave={onSave}
          />
        )
      }
    >
      <Card>
        <WanConfigForm
          wanName={before.wanName ?? ''}
          wanConfig={before}
          isShowOldConfig
          isSupportWanTag={surroundings.mayTag}
          isChecked={isChecked}
          inputCallBack={setLine}
        />
      </Card>
    </Screen>
  );
}
