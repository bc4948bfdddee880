/*
 * Reads the present optimisation settings and lays the user's unsaved changes over them, so that
 * each control shows the change if there is one and the saved value otherwise. Saving sends just
 * the changes, then shows a message and leaves the page. If the read says that an optimisation is
 * being carried out, a notice replaces the controls and the button is disabled. An account without
 * write access sees the settings but no button.
 */
import { useRef, useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { useWayBack } from '#/components/screen/useWayBack';
import type { ChangeProgress } from '#/core/changes/runSteps';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { mayWrite } from '#/model/share/isShared';
import { controllerScanKey } from './controllerScan';
import { checkRatioConfig } from './ratioConfig';
import { SceneChoice } from './SceneChoice';
import { type OptimisationChange, saveOptimisation } from './saveOptimisation';

/**
 * Lets the user set how the cloud optimises the network's Wi-Fi: for which kind of place, and whether it scans when an
 * access point first comes online. Locked while an optimisation runs.
 */
export default function OptimizeNetSettingEn({ route }: ScreenProps<'OptimizeNetSettingEn'>) {
  const { network } = route.params;
  const { lnid } = network;
  const key = controllerScanKey({ lnid }, 'settings');
  const query = useRead(key, async () => {
    const state = await checkRatioConfig(network);
    // The check reports an error as a status. Throwing turns it into a failed query, so that
    // Reading shows the failure and no controls with missing values.
    if (state.status === 'ERROR') throw new Error(state.msg);
    return state;
  });
  // A field that is undefined hasn't been touched. As edits are kept apart from the query, reading
  // again doesn't overwrite them.
  const [changes, setChanges] = useState<OptimisationChange>({});
  // One object for the whole visit, kept in a ref. A second try after a failed save gets the same
  // object, with whatever the first one recorded in it.
  const progress = useRef<ChangeProgress>({}).current;
  const save = useWrite(
    () => saveOptimisation(network, changes, progress),
    key,
    () => {
      toast.showCenterTips(I18n.t('common.setSuccess'));
      back(route);
    },
  );
  // Tests for undefined, not for truth: turning the scan off gives { scan: false }, which is a
  // change too. A switch that is put back to its saved value still counts as changed.
  const isChanged = (changes.scene ?? changes.scan) !== undefined;
  // The way back is told of unsaved changes, but not while a save is busy.
  useHeader({
    title: I18n.t('OptimizeIntl.settingTitle'),
    subtitle: network.networkName,
    onBack: useWayBack(route, isChanged && !save.isBusy),
  });
  const isReadOnly = mayWrite(network) === false;
  const isRunning = query.data?.status === 'EXECUTING';
  return (
    <Screen
      isLocked={save.isBusy}
      isReadOnly={isReadOnly}
      onRefresh={query.refetch}
      foot={
        isReadOnly ? undefined : (
          <Button
            type="primary"
            disabled={!query.data || isRunning || !isChanged}
            loading={save.isBusy}
            onPress={() => save.run()}
          >
            {I18n.t('Common.Save')}
          </Button>
        )
      }
    >
      {isReadOnly ? <Notice tone="primary" text={I18n.t('projectV2.onlyReadSharedProject')} /> : null}
      <Reading query={query} failure={I18n.t('OptimizeIntl.settingUnread')}>
        {(state) =>
          state.status === 'EXECUTING' ? (
            <Notice tone="primary" text={I18n.t('OptimizeIntl.settingLater')} />
          ) : (
            <>
              <Card title={I18n.t('OptimizeIntl.chooseScene')}>
                <SceneChoice
                  value={changes.scene ?? state.scene}
                  onChange={(scene) => setChanges((currentChanges) => ({ ...currentChanges, scene }))}
                />
              </Card>
              <Rows>
                <SwitchRow
                  title={I18n.t('OptimizeIntl.firstOnline')}
                  note={I18n.t('OptimizeIntl.firstOnlineNote')}
                  value={changes.scan ?? !!state.isTriggerScanByFirstOnline}
                  onChange={(scan) => setChanges((currentChanges) => ({ ...currentChanges, scan }))}
                />
              </Rows>
            </>
          )
        }
      </Reading>
    </Screen>
  );
}
