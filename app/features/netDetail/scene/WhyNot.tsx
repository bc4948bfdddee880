import { Empty } from '#/components/screen/Empty';
import { IconTile } from '#/components/screen/IconTile';
import { I18n } from '#/core/text/I18n';
import { sceneObstacles } from '#/model/scene/sceneObstacles';
import type { Toolbox } from '../toolbox/Toolbox';
import { adviceFor } from './adviceFor';
import type { SceneObstacle } from './readScene';

/** Why the scene can't be changed, and what would help. */
export function WhyNot({ toolbox, reason }: { toolbox: Toolbox; reason: SceneObstacle }) {
  const isOld = reason.code === sceneObstacles.oldFirmware;
  return (
    <Empty
      picture={<IconTile name={isOld ? 'update' : 'sitemap'} tone={isOld ? 'primary' : 'neutral'} size={56} round />}
      title={I18n.t('NetInfoDetail.sceneNotNow')}
      {...adviceFor(toolbox, reason)}
    />
  );
}
