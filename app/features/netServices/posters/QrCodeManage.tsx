/*
 * Reads the network's posters and draws a card for each, with the changes that `mayWrite` allows.
 * Creating and editing lead to other screens, while deleting runs here through `useWrite`. Saving
 * a picture takes a detour: a card hands its content to `setPosterToSave`, which mounts
 * `PreviewQrCode` with `isDown`, and that sheet draws the poster at full size, saves it and clears
 * the state through its callback.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import type { SceneCardProps } from '#/components/scene/sceneCards';
import { Card } from '#/components/screen/Card';
import { Reading } from '#/components/screen/Reading';
import { Row } from '#/components/screen/Row';
import { Rows } from '#/components/screen/Rows';
import { space, type } from '#/components/theme';
import { useWrite } from '#/core/changes/useWrite';
import { Colors } from '#/core/constants/Colors';
import { toast } from '#/core/helpers/toast';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { useRead } from '#/core/useRead';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import { mayWrite } from '#/model/share/isShared';
import type { PosterContent } from './Poster';
import { PosterItem } from './PosterItem';
import { PreviewQrCode } from './PreviewQrCode';
import { deletePoster, type PosterRow, postersKey, readPosters } from './posters';
import { useIsCurrent } from './useIsCurrent';

type Props = Pick<SceneCardProps, 'network' | 'fromNimbo'> & Partial<Pick<SceneCardProps, 'navigation'>>;

/**
 * Lists the posters by which guests join a network's Wi-Fis. The user can create, change, save and delete posters. Once
 * there are none, the network's page shows posters as not in use.
 */
export function QrCodeManage({ network, fromNimbo }: Props) {
  const t = I18n.t;
  // `removal.isBusy` doesn't tell which poster is being deleted, so the id is kept beside it. It
  // may stay set afterwards, because it counts only while the write is busy.
  const [deletedId, setDeletedId] = useState<PosterRow['wlanId']>();
  // Nothing but an outright `false` turns the controls off; with undefined they stay on.
  const mayChange = mayWrite(network) !== false;
  const [posterToSave, setPosterToSave] = useState<PosterContent>();
  // The suffix keeps this list apart from the Wi-Fi selection, which caches data of another shape
  // under the same prefix. Invalidating `postersKey(network)` reaches both.
  const query = useRead([...postersKey(network), 'list'], () => readPosters(network));
  const isCurrent = useIsCurrent(query);
  // A deletion can succeed and still bring a warning, for instance if the poster's pages could not
  // be deleted.
  const removal = useWrite(
    (poster: PosterRow) => deletePoster(network, poster),
    postersKey(network),
    ({ warning }) => warning && toast.showCenterTips(warning, 2000),
  );
  // An empty list from the cache must not close the scene: after the first poster is made, the old
  // `[]` may still be there. Thus `[]` counts only once a read since mounting has succeeded and no
  // other is running.
  const isEmpty = query.isSuccess && query.isFetchedAfterMount && !query.isFetching && !query.data.length;
  useEffect(() => {
    if (isEmpty) closeCheckedScene();
  }, [isEmpty]);

  return (
    <>
      <Rows title={t('NetSceneSmart.schemeConfig')}>
        <Row
          icon="saomatianjia"
          iconColor={Colors.primary5}
          title={t('scanConnectWifi.generateQrCode')}
          disabled={!mayChange}
          onPress={() => navigate('SelectScanWifi', { network, fromNimbo })}
        />
      </Rows>
      <Reading query={query} failure={t('scanConnectWifi.getQrCodeListFail')} isEmpty={({ length }) => !length}>
        {(posters) => (
          <>
            <Text role="heading" style={styles.heading}>
              {t('scanConnectWifi.qrCodeManage')}
            </Text>
            {posters.map((poster) => (
              <Card key={poster.wlanId}>
                <PosterItem
                  network={network}
                  poster={poster}
                  isCurrent={isCurrent}
                  isDeleting={removal.isBusy && deletedId === poster.wlanId}
                  mayDelete={!removal.isBusy && mayChange}
                  onSave={setPosterToSave}
                  onDelete={() => {
                    // Set before the write starts, so that the right card shows the progress from
                    // the beginning.
                    setDeletedId(poster.wlanId);
                    removal.run(poster);
                  }}
                  onEdit={() =>
                    navigate('CustomizeQrCode', {
                      network,
                      fromNimbo,
                      selectWifi: poster,
                      selectTmp: poster.confTemplate,
                      isEdit: true,
                    })
                  }
                />
              </Card>
            ))}
          </>
        )}
      </Reading>
      {posterToSave ? (
        <PreviewQrCode {...posterToSave} isDown closeCallback={() => setPosterToSave(undefined)} />
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({ heading: { ...type.label, color: Colors.text2, marginLeft: space.xs } });
