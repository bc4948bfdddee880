/*
 * Step three of setting up a bridge, and the one that writes. The outer component reads the
 * bridge's present details, then `DetailsStep` lets the user edit them. Its button checks the
 * entries and runs `pairBridge` with both the details as read and the wanted values, including the
 * address and cameras from the step before. After that the success page opens.
 */
import { useState } from 'react';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Field } from '#/components/screen/Field';
import { Input } from '#/components/screen/Input';
import { Notice } from '#/components/screen/Notice';
import { ReadingScreen } from '#/components/screen/ReadingScreen';
import { Rows } from '#/components/screen/Rows';
import { RunProgress } from '#/components/screen/RunProgress';
import { Screen } from '#/components/screen/Screen';
import { useWrite } from '#/core/changes/useWrite';
import { push } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { nbDbGetDevice } from '../projects/nbDb';
import { olderBridgeKey, useOlderBridge } from '../projects/olderBridge';
import { checkLocation } from '../projects/oneBridge';
import { ChannelRow } from './ChannelRow';
import { type Details, pairBridge, readDetails } from './pairBridge';
import type { AddressedBridge } from './SetupBridge';
import { checkNewPassword } from './settings';
import { SetupHead, type StepProps, setupStep } from './setupStep';

type Props = StepProps<AddressedBridge>;

/** Asks for a new bridge's name, password and channel, then sets it up and adds it to the link. */
export default setupStep((step: Props) => {
  const { visit, bridge } = step;
  const runAtBridge = useOlderBridge(bridge);
  const query = useRead(['details of an older bridge', visit], () => runAtBridge(readDetails));
  return (
    <ReadingScreen query={query} failure={I18n.t('netBridgeMng.detailsUnread')}>
      {(details) => <DetailsStep {...step} currentDetails={details} />}
    </ReadingScreen>
  );
});

/**
 * Asks for the name, password and channel of a new wireless bridge. Its button then writes all settings to the bridge
 * and adds it to the project.
 */
function DetailsStep({ bridge, project, group, currentDetails }: Props & { currentDetails: Details }) {
  const t = I18n.t;
  const { mac } = bridge;
  // Keeps the details of the first render. A later read therefore can't shift what the edits are
  // compared with, nor what `pairBridge` gets as the earlier state.
  const [before] = useState(currentDetails);
  const [name, setName] = useState(before.name);
  const [password, setPassword] = useState('');
  // Undefined if the bridge told no radio details. The channel row is then left out, and
  // `pairBridge` gets no channel.
  const [channel, setChannel] = useState(before.radio?.channel);
  const [isChecked, setChecked] = useState(false);
  const projectGroup = { projectId: project.lnid, groupId: group.groupId };
  // True only if this group already holds the bridge with a password, as when it is set up again.
  // The password field may then stay empty.
  const mayKeepPassword = !!nbDbGetDevice(projectGroup.projectId, projectGroup.groupId, mac)?.pswd;
  // An empty or unchanged name isn't checked. An empty password gives no fault while the stored
  // one may be kept, but goes through `checkNewPassword` for a bridge that has none. Anything
  // typed there is checked in both cases.
  const faults = {
    name: name && name !== before.name ? checkLocation(name) : '',
    password: password || !mayKeepPassword ? checkNewPassword(password) : '',
  };

  const runAtBridge = useOlderBridge(bridge, { staysOnCancel: true });
  const [fault, setFault] = useState<string>();
  // The values are taken from the current render, so what is written is what the form shows when
  // the button is pressed.
  const pair = useWrite(
    () => pairBridge(runAtBridge, bridge, projectGroup, before, { ...bridge, name, password, channel }),
    olderBridgeKey(bridge),
    () => push('NetBrideConfigSuccess', { mac, wdsList: bridge.wdsList }),
    { name: `set up ${mac}`, setFault },
  );
  // Faults stay hidden until the first press. From then on they are worked out again at each
  // render, so the messages follow the typing. With a fault in either field, nothing is written.
  const complete = () => {
    setChecked(true);
    if (!faults.name && !faults.password) pair.run();
  };
  // Replaces the form while the writing runs, which also takes away the button. The entries are
  // state of this component, not of the inputs, so they are still there if the form comes back
  // after a failure.
  if (pair.isBusy) {
    return (
      <Screen top={<SetupHead step={3} />}>
        <RunProgress title={t('netBridgeMng.bridgeConfiging')} note={t('netBridgeMng.stayOnWifi')} needsPhone />
      </Screen>
    );
  }
  return (
    <Screen
      top={<SetupHead step={3} />}
      foot={
        <Button type="primary" onPress={complete}>
          {t('common.complete')}
        </Button>
      }
    >
      {fault ? <Notice tone="danger" text={fault} /> : null}
      <Card>
        <Field
          label={t('netBridgeMng.setupPosition')}
          help={t('netBridgeMng.lacationTip')}
          error={isChecked ? faults.name : ''}
        >
          <Input value={name} onChangeText={(text) => setName(text.trim())} />
        </Field>
        <Field
          label={t('netBridgeMng.pwdSet')}
          help={t('netBridgeMng.pwdNotice')}
          error={isChecked ? faults.password : ''}
        >
          <Input value={password} onChangeText={(text) => setPassword(text.trim())} secureTextEntry maxLength={64} />
        </Field>
      </Card>
      {before.radio && channel !== undefined ? (
        <Rows>
          <ChannelRow band={before.radio.type} value={channel} onChange={setChannel} />
        </Rows>
      ) : null}
    </Screen>
  );
}
