import { useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { LateNotice } from '#/components/screen/LateNotice';
import { useWrite } from '#/core/changes/useWrite';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { sceneSetUpKey } from '#/model/readKeys';
import { allSceneList, type SceneListEntry } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartScene } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';
import { chooseScene } from './chooseScene';
import { usePrograms } from './programs';
import { readAnew } from './readNetwork';

/** Asks what kind of place the network is for, such as a hotel. Shows nothing once the cloud knows it. */
function SceneQuestion({ network }: { network: NetworkRecord }) {
  const key = sceneSetUpKey(network);
  const [isOpen, setOpen] = useState(false);
  const { data } = useRead(key, () => callInTenant(network, () => getSmartScene(network)));
  const { run } = useWrite(async (scene: SceneListEntry) => {
    try {
      await chooseScene(network, scene);
    } finally {
      // What can be set up depends on the kind of place.
      void readAnew(network);
    }
  }, key);
  if (!data || data.sceneType) return null;
  return (
    <>
      <LateNotice
        tone="primary"
        text={I18n.t('domain.selectProgramType')}
        action={I18n.t('NetInfoDetail.chooseScene')}
        onAction={() => setOpen(true)}
      />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('domain.selectProgramType')}
        dataList={allSceneList.map(({ name }) => name)}
        onCloseModal={(isConfirmed, choice) => {
          setOpen(false);
          const scene = allSceneList[choice?.scrollIndex ?? -1];
          if (isConfirmed && scene) run(scene);
        }}
      />
    </>
  );
}

/** Asks for the network's scene if the cloud doesn't know it. */
export function SceneNotice({ network }: { network: NetworkRecord }) {
  const programs = usePrograms(network);
  return !programs || programs.at(-1)?.scene || network.isShared ? null : <SceneQuestion network={network} />;
}
