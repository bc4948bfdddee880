/*
 * Shows a notice that asks for the kind of place while the cloud has none on record, and sends the
 * user's choice there. The read and the write share one key, and both calls run within the
 * network's tenant. The notice opens a picker, whose choice starts the write.
 */
import { useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Notice } from '#/components/screen/Notice';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { useWrite } from '#/core/useWrite';
import { allSceneList } from '#/model/scene/sceneTables';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setNimboScene } from '#/services/cloud/sceneConfig';
import { getSmartScene } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';

/** Asks what kind of place it is, as long as nobody has told the cloud. */
export function SceneNotice({ network }: { network: NetworkRecord }) {
  const { nimboGroupId } = network;
  const key = ['scene', network.lnid];
  const [isOpen, setOpen] = useState(false);
  const { data } = useRead(key, () => callInTenant(network, () => getSmartScene(network)));
  const { run } = useWrite((scene: string) => {
    // An earlier choice that still waits in the record is dropped before the new one is sent, so
    // that it can't take its place.
    delete network.placeDue;
    return callInTenant(network, () =>
      setNimboScene(nimboGroupId, scene, scene === 'COMMON' ? I18n.t('domain.commonScence') : ''),
    );
  }, key);
  // Nothing is drawn until the cloud has answered, so the notice doesn't flash up for a network
  // whose scene is known. A shared network isn't asked about.
  if (!data || data.sceneType || network.isShared) return null;
  return (
    <>
      <Notice
        tone="primary"
        text={I18n.t('domain.selectProgramType')}
        action={I18n.t('NetInfoDetail.chooseScene')}
        onAction={() => setOpen(true)}
      />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('domain.selectProgramType')}
        dataList={allSceneList.map(({ name }) => name)}
        onCloseModal={(confirmed, choice) => {
          setOpen(false);
          // The picker lists the names in the order of allSceneList, so its index fits: 2 picks
          // the third entry. Without an index, -1 finds nothing and nothing is written.
          const scene = allSceneList[choice?.scrollIndex ?? -1];
          if (confirmed && scene) void run(scene.nimboKey);
        }}
      />
    </>
  );
}
