import { useState } from 'react';
import { useHeader } from '#/components/header/useHeader';
import { Button } from '#/components/kit/Button';
import { Card } from '#/components/screen/Card';
import { Notice } from '#/components/screen/Notice';
import { Reading } from '#/components/screen/Reading';
import { Rows } from '#/components/screen/Rows';
import { Screen } from '#/components/screen/Screen';
import { SwitchRow } from '#/components/screen/SwitchRow';
import { toast } from '#/core/helpers/toast';
import { back, type ScreenProps } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { checkRatioConfig, selectWifiEnvironment, switchGroupScanConfig } from './ratioConfig';
import { SceneChoice } from './SceneChoice';

/** What the cloud's optimisation goes by. */
export default function OptimizeNetSettingEn({ route }: ScreenProps<'OptimizeNetSettingEn'>) {
  const { network } = route.params;
  const { lnid } = network;
  useHeader({ title: I18n.t('OptimizeIntl.settingTitle'), subtitle: network.networkName });
  const key = ['rrm', lnid, 'settings'];
  const read = useRead(key, async () => {
    const state = await checkRatioConfig(network);
    if (state.status === 'ERROR') throw new Error(state.msg);
    return state;
  });
  const [change, setChange] = useState<{ scene?: string; scan?: boolean }>({});
  const save = useWrite(
    async () => {
      const { scene, scan } = change;
      const demand = ({ success, msg }: Awaited<ReturnType<typeof switchGroupScanConfig>>) => {
        if (!success) throw new Error(sentences(I18n.t('OptimizeIntl.settingFail'), msg));
      };
      if (scene !== undefined) {
        demand(await selectWifiEnvironment(network, scene));
        // A second try leaves alone what is saved.
        setChange({ scan });
      }
      if (scan !== undefined) demand(await switchGroupScanConfig(network, scan));
    },
    key,
    () => {
      toast.showCenterTips(I18n.t('common.setSuccess'));
      back(route);
    },
  );
  const isRunning = read.data?.status === 'EXECUTING';
  return (
    <Screen
      onRefresh={read.refetch}
      foot={
        <Button
          type="primary"
          disabled={!read.data || isRunning || (change.scene ?? change.scan) === undefined}
          loading={save.isBusy}
          onPress={() => save.run()}
        >
          {I18n.t('Common.Save')}
        </Button>
      }
    >
      <Reading read={read} failure={I18n.t('OptimizeIntl.settingUnread')}>
        {(state) =>
          state.status === 'EXECUTING' ? (
            <Notice tone="primary" text={I18n.t('OptimizeIntl.settingLater')} />
          ) : (
            <>
              <Card title={I18n.t('OptimizeIntl.chooseScene')}>
                <SceneChoice
                  value={change.scene ?? state.scene}
                  onChange={(scene) => setChange((now) => ({ ...now, scene }))}
                />
              </Card>
              <Rows>
                <SwitchRow
                  title={I18n.t('OptimizeIntl.firstOnline')}
                  note={I18n.t('OptimizeIntl.firstOnlineNote')}
                  value={change.scan ?? !!state.isTriggerScanByFirstOnline}
                  onChange={(scan) => setChange((now) => ({ ...now, scan }))}
                />
              </Rows>
            </>
          )
        }
      </Reading>
    </Screen>
  );
}
