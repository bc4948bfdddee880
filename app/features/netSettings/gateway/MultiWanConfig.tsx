/*
 * Lets the user change how many Internet lines a gateway has, how each one connects and how they
 * share traffic. The outer component reads the gateway's settings into one form object, and the
 * inner one keeps that form in state next to the values it opened with. Saving first checks for
 * faults, then, if the number of lines changes, gathers warnings, and sends the edits only after
 * any needed confirmation. Once they are sent, it waits to see whether the gateway comes online
 * and then releases address ranges from removed lines.
 */
import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { lookOnlyNote } from '#/components/network/lookOnlyNote';
import { WanConfigForm } from '#/components/network/WanConfigForm';
import { ask } from '#/components/overlay/ask';
import { Card } from '#/components/screen/Card';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { useWayBack } from '#/components/screen/useWayBack';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { Constant } from '#/core/constants/Constant';
import type { ScreenProps } from '#/core/navigation';
import { back } from '#/core/navigation';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { userLogConfig } from '#/core/telemetry/userLog';
import { userLogData } from '#/core/telemetry/userLogData';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { markProgramsOutdated } from '#/model/scene/smart/initSmartScene';
import { askToChangeLines, readPortWarnings } from './askToChangeLines';
import { comesOnline } from './comesOnline';
import { readGatewaySettings, saveGateway } from './gatewayConfig';
import { LinesLeft } from './LinesLeft';
import { isKeptLine, type LineSurroundings, lineFault, lineName } from './lines';
import {
  countOf,
  editsOf,
  isSameForm,
  type LinesForm,
  linesFormOf,
  MAX_LINES,
  providerChoices,
  sharingFault,
  withCount,
} from './linesForm';
import { endRoutesToRemovedLines, readRouteWarnings, removedLinesOf } from './linesGone';
import { SaveFoot } from './SaveFoot';
import { SharingCards } from './SharingCards';
import { useVlanRanges } from './vlanRanges';

type Props = ScreenProps<'MultiWanConfig'>;
/**
 * What one reading yields: the form itself, the numbers of lines on offer, and the surroundings
 * that `lineFault` checks the lines against.
 */
type LinesSettings = LineSurroundings & { form: LinesForm; counts: number[] };

/**
 * Used by both components, so the title is already there while the settings are being read; the
 * form later adds its own `onBack`.
 */
const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.networkType'),
  subtitle: params.network.networkName,
});

/** Reads the Internet lines of a gateway that may have several, and shows a form for them. */
export default function MultiWanConfig({ route }: Props) {
  const { network, fromNimbo = false } = route.params;
  useHeader(headOf(route));
  // `route.key` is part of the key, which sets this reading apart from that of another opening of
  // the page.
  const query = useRead<LinesSettings>(['lines', network.lnid, route.key], async () => {
    const target = { network, fromNimbo };
    const gateway = await readGatewaySettings(target, ['network', 'wantag', 'mostLines', 'fewestLines']);
    const { network: ports, wantag: mayTag, mostLines, fewestLines } = gateway;
    // The lines' VLAN tags must differ from the VLANs of the Wi-Fis.
    const { wireless } = mayTag ? await readGatewaySettings({ ...target, isMain: true }, ['wireless']) : {};
    const count = countOf(ports);
    // With a single line there is nothing to share, so these two are left undefined and
    // `linesFormOf` has to cope without them.
    const { mllb, route_db } = count > 1 ? await readGatewaySettings(target, ['mllb', 'route_db']) : {};
    // The gateway's present number of lines widens the reported range, so that it stays among the
    // choices. With `fewestLines` 2, `mostLines` 3 and a present count of 1, `counts` becomes 1,
    // 2, 3, provided `MAX_LINES` is at least 3.
    const fewest = Math.min(fewestLines, count);
    const most = Math.min(MAX_LINES, Math.max(mostLines, count));
    const counts = Array.from({ length: most - fewest + 1 }, (_, index) => fewest + index);
    return { form: linesFormOf(ports, mllb, route_db), counts, lan: ports.lan, wireless, mayTag };
  });
  return (
    <ReadingScreen query={query} failure={I18n.t('createNet.notGetConfigInfo')}>
      {(settings) => <LinesPage route={route} settings={settings} />}
    </ReadingScreen>
  );
}

/**
 * Indexed by the number of lines minus one, so the order matters: two lines take the second entry.
 * A number beyond the list falls back to 'common.unknow'.
 */
const countNames = [
  'createNet.sigleWanLabel',
  'createNet.doubleLineWan',
  'createNet.treelineWan',
  'createNet.fourlineWan',
];

/**
 * Shows a form for a gateway's Internet lines: how many there are, how each one connects, and how they share the
 * traffic.
 */
function LinesPage({ route, settings }: { route: Props['route']; settings: LinesSettings }) {
  const t = I18n.t;
  const { network, fromNimbo = false } = route.params;
  // State without a setter: the settings of the first render stay fixed, so a later reading can't
  // shift `before` under the user's edits.
  const [{ form: before, counts, ...surroundings }] = useState(settings);
  const [form, setForm] = useState(before);
  // `base`: what the gateway may have now, also after a save without an answer.
  const { base, noteTry } = useFormBaseline(form, before);
  const [isChecked, setChecked] = useState(false);
  const { count, lines, sharing } = form;
  // `lines` may hold more entries than `count`; only the leading ones are checked and shown. As
  // they are a prefix, an index here is also valid in `lines`.
  const usedLines = lines.slice(0, count);
  const removedLines = removedLinesOf(form, before);
  const vlans = useVlanRanges(network);
  const linesBefore = before.lines.slice(0, before.count);
  // A fault in a line comes first; the sharing is only checked once the lines have none.
  const fault = lineFault(usedLines, { ...surroundings, vlans }, linesBefore) ?? sharingFault(form, before);

  const [saveFault, setSaveFault] = useState<string>();
  /**
   * Sends the Internet lines to the gateway and checks whether it comes online. Also lets address ranges that were
   * bound to a removed line use any line.
   */
  const save = useWrite(
    async () => {
      // Comes before the request, so the try is noted even if `saveGateway` throws.
      noteTry();
      const { toolBox } = userLogData;
      userLogConfig(toolBox, toolBox.wanConfigFinish, network.nimboGroupId, network.lnid);
      trackEvent(eventRecords.saveMultiWanConfig, undefined, { network });
      // Compared with `base` rather than `before`, because an earlier save may have reached the
      // gateway without an answer.
      const edits = editsOf(form, base, !!surroundings.mayTag);
      // The network's page shows how the lines share the load, so it has to read that again.
      await saveGateway({ network, fromNimbo }, edits).finally(() => markProgramsOutdated(network));
      const isOnline = await comesOnline({ network, fromNimbo });
      // Runs only after `saveGateway` has succeeded: if that throws, the ranges stay bound to
      // lines the gateway may still have. It runs even if the gateway isn't online.
      await endRoutesToRemovedLines({ network, fromNimbo }, removedLines);
      return isOnline;
    },
    [],
    (isOnline) =>
      ask({
        title: t(isOnline ? 'common.notice' : 'createNet.configWANSuccess'),
        message: t(isOnline ? 'createNet.configOkWanTip' : 'createNet2.notOnline'),
        buttons: [{ text: t('common.confirm'), onPress: () => back(route) }],
        cancelable: false,
      }),
    { name: `lines ${network.lnid}`, setFault: setSaveFault },
  );
  // Goes before a save that changes the number of lines. If lines are removed, it looks for what
  // is routed to them; otherwise for LAN ports that the new lines take over. `askToChangeLines`
  // then starts `save`, at once if there is no risk to confirm.
  const readWarnings = useWrite(
    () =>
      removedLines.length
        ? readRouteWarnings({ network, fromNimbo }, removedLines)
        : readPortWarnings(network, fromNimbo, count),
    [],
    (warnings) => askToChangeLines(fromNimbo, save.run, warnings),
  );
  const lookOnly = lookOnlyNote(network, fromNimbo);
  const isChanged = !isSameForm(form, base);
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !lookOnly && !save.isBusy) });

  // Marks the form as checked before anything else, so that a fault which stops the save also
  // becomes visible.
  const onSave = () => {
    setChecked(true);
    if (fault) return;
    // With the same number of lines there are no such warnings to read, so only the risk of a
    // change through the cloud is asked about.
    if (count === before.count) askToChangeLines(fromNimbo, save.run);
    else readWarnings.run();
  };
  // Builds on the current state instead of the rendered `form`, so that several fields reporting
  // in one go don't undo each other's changes.
  const changeLine = (index: number, line: LinesForm['lines'][number]) =>
    setForm((currentForm) => ({
      ...currentForm,
      lines: currentForm.lines.map((otherLine, position) => (position === index ? line : otherLine)),
    }));
  // The screen stays locked while warnings are read as well as while saving, since the warnings
  // apply to the form as it was then. `LinesLeft` gets `before.count`, not the chosen count,
  // because an unsaved choice hasn't removed any line yet.
  return (
    <Screen
      isLocked={readWarnings.isBusy || save.isBusy}
      isReadOnly={!!lookOnly}
      foot={
        lookOnly ?? (
          <SaveFoot
            fault={(isChecked ? fault : undefined) ?? saveFault}
            note={t(save.isBusy ? 'createNet.distributeConfig' : 'createNet.changeLineNote')}
            isBusy={readWarnings.isBusy || save.isBusy}
            disabled={!isChanged}
            onSave={onSave}
          />
        )
      }
    >
      <LinesLeft network={network} fromNimbo={fromNimbo} count={before.count} mayWrite={!lookOnly} />
      {counts.length > 1 ? (
        <Rows title={t('createNet2.activeLineToConfig')}>
          {counts.map((otherCount) => (
            <Row
              key={otherCount}
              title={t(countNames[otherCount - 1] ?? 'common.unknow')}
              chosen={otherCount === count}
              onPress={() => otherCount !== count && setForm(withCount(form, otherCount))}
            />
          ))}
        </Rows>
      ) : null}
      {usedLines.map((line, index) => (
        <Card
          // Another number of lines changes their values, so their fields begin anew.
          key={`${count} ${line.wanName}`}
          title={t('createNet2.InternetConnect', { link: index + 1, wan: lineName(index) })}
        >
          <WanConfigForm
            wanName={lineName(index)}
            wanConfig={line}
            isShowOldConfig
            isSupportWanTag={surroundings.mayTag}
            isChecked={isChecked && !isKeptLine(line, linesBefore)}
            inputCallBack={(editedLine) => changeLine(index, editedLine)}
          />
        </Card>
      ))}
      {count > 1 ? (
        <SharingCards
          sharing={sharing}
          providers={Constant.isIntlVersion() ? undefined : providerChoices(before.sharing.providers)}
          onChange={(fields) =>
            setForm((currentForm) => ({ ...currentForm, sharing: { ...currentForm.sharing, ...fields } }))
          }
        />
      ) : null}
    </Screen>
  );
}
