/*
 * Edits the Internet lines of a router and writes the changed ones. The outer component reads the
 * lines; `WanPage` then keeps the first answer, holds an entry for each line by its name and
 * compares the entries with the baseline to get the changes and the VPN warning. A save merges the
 * changes with the router's present lines inside `changeRouter`, passes `hasEntries` as the test
 * of the result, then looks whether the network comes online. A negative answer there doesn't make
 * the save fail; it only changes the message.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { useHeader } from '#/components/header/useHeader';
import { WanConfigForm } from '#/components/network/WanConfigForm';
import { tell } from '#/components/overlay/tell';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import { type } from '#/components/theme';
import { useFormBaseline } from '#/core/changes/useFormBaseline';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import type { ScreenProps } from '#/core/navigation';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { configKovNetwork } from '#/model/wan/kovLines';
import { comesOnline } from '../gateway/comesOnline';
import { tellOfRoutes } from '../gateway/linesGone';
import { SaveFoot } from '../gateway/SaveFoot';
import {
  changedLines,
  editCurrentLines,
  entryOf,
  hasEntries,
  linesWith,
  type RouterEntries,
  routerFault,
  switchLine,
  vpnWarning,
} from './lineEdits';
import { changeRouter, type RouterLines } from './routerLines';
import { useRouterLines } from './useRouterLines';
import { useVpn } from './useVpn';

type Props = ScreenProps<'KovNetConfig'>;

const headOf = ({ params }: Props['route']) => ({
  title: I18n.t('createNet.configWAN'),
  subtitle: params.network.networkName,
});

/** The Internet lines of a command-line router: each of its ports is one, in use or not. */
export default function KovNetConfig({ route }: Props) {
  useHeader(headOf(route));
  const query = useRouterLines(route);
  return (
    <ReadingScreen query={query} failure={I18n.t('createNet.notGetConfigInfo')}>
      {(lines) => <WanPage route={route} lines={lines} />}
    </ReadingScreen>
  );
}

/**
 * Shows a form for a router's Internet lines: one for each of its ports for the Internet. If there are several, the
 * user can switch each on or off.
 */
function WanPage({ route, lines }: { route: Props['route']; lines: RouterLines }) {
  const t = I18n.t;
  const { network } = route.params;
  const [openedLines] = useState(lines);
  const { wan, router } = openedLines;
  const [before] = useState<RouterEntries>(() => Object.fromEntries(wan.map((line) => [line.name, entryOf(line)])));
  const [entries, setEntries] = useState(before);
  // `base`: what the router may have now, also after a save without an answer.
  const { base, noteTry } = useFormBaseline(entries, before);
  const [isChecked, setChecked] = useState(false);
  const seenLines = linesWith(wan, base);
  // While the baseline is still the opened lines, a line switched off and on again gets the
  // router's settings back from `switchLine` and drops out of the changes. One that was off at
  // first comes on as 'dhcp' and stays in them.
  const changes = changedLines({ wan: seenLines }, entries);
  // Needs all entries and not just the changes: with two lines, switching one off is refused if
  // the other is off already.
  const fault = routerFault(openedLines, entries);
  const vpnNote = vpnWarning(wan, base, changes, useVpn(network)?.ipsecIntfAlais);

  const [saveFault, setSaveFault] = useState<string>();
  /**
   * Sends the user's changes of the Internet lines to the router, then checks whether it comes online. If a line is off
   * now, he is told to check the address ranges that may use it.
   */
  const save = useWrite(
    async () => {
      noteTry();
      // Shared by the steps below. The first callback replaces it with the changes merged into the
      // router's present lines, so the check and the search for lines that are off go by what was
      // to be written, not by what was typed.
      let wanConfigMap = changes;
      await changeRouter(
        network,
        router,
        (current) => {
          wanConfigMap = editCurrentLines(current.wan, seenLines, changes);
          // `expand` only matters where lines are listed on a screen.
          return configKovNetwork(router, { wanConfigMap, wanRouteList: [{ wan, expand: false }] });
        },
        (current) => hasEntries(current, wanConfigMap),
      );
      const isOnline = await comesOnline(route.params);
      // Holds changed lines only, so a line that was off before and hasn't been touched doesn't
      // lead to the call.
      if (Object.values(wanConfigMap).some(({ proto }) => proto === 'none')) {
        await tellOfRoutes({ network, fromNimbo: false });
      }
      return isOnline;
    },
    [],
    (isOnline) => {
      // The lines are saved in both cases, so the page closes either way.
      if (isOnline) toast.success(t('createNet.configWANSuccess'));
      else tell('createNet.configWANSuccess', t('createNet2.notOnline'));
      back(route);
    },
    { name: `router lines ${network.lnid}`, setFault: setSaveFault },
  );
  const isChanged = Object.keys(changes).length > 0;
  useHeader({ ...headOf(route), onBack: useWayBack(route, isChanged && !save.isBusy) });

  const onSave = () => {
    setChecked(true);
    if (!fault) save.run();
  };
  // A single line has no switch, and its form is shown even if its type is 'none'. `routerFault`
  // then refuses to save until it has another type.
  const isSingle = wan.length === 1;
  return (
    <Screen
      isLocked={save.isBusy}
      foot={
        <SaveFoot
          fault={(isChecked ? fault : undefined) ?? saveFault}
          note={t('createNet.changeLineNote')}
          isBusy={save.isBusy}
          disabled={!isChanged}
          onSave={onSave}
        />
      }
    >
      {isSingle ? null : <Text style={type.text}>{t('createNet.activeLineToConfig')}</Text>}
      {wan.map((line, index) => {
        const { name } = line;
        const entry = entries[name];
        const isInUse = isSingle || entry?.proto !== 'none';
        // Only changed lines are marked as checked in their forms. The update builds on the
        // current entries, so reports from two forms before the next render don't overwrite each
        // other.
        const form = isInUse ? (
          <Card key={name} title={isSingle ? name : undefined}>
            <WanConfigForm
              wanName={name}
              wanConfig={entry}
              isShowOldConfig
              isChecked={isChecked && name in changes}
              inputCallBack={(newEntry) => setEntries((current) => ({ ...current, [name]: newEntry }))}
            />
          </Card>
        ) : null;
        if (isSingle) return form;
        return (
          <Rows key={name}>
            <SwitchRow
              title={t('createNet.lineToPort', { link: index + 1, port: name })}
              value={isInUse}
              onChange={(isOn) => setEntries((current) => ({ ...current, [name]: switchLine(line, isOn) }))}
            />
            {form}
          </Rows>
        );
      })}
      {vpnNote ? <Notice text={vpnNote} /> : null}
    </Screen>
  );
}
