import { OptionList } from '#/components/overlay/OptionList';
import { Surface } from '#/components/overlay/Surface';
import { Constant } from '#/core/constants/Constant';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { onDeleteItem, onShareItem } from './projectActions';
import { isShared } from './projectLists';

/** What can be done with a project without opening it. */
export const showActions = (project: NetworkRecord): void => {
  const isOther = isShared(project);
  const isDeleted = Constant.isIntlVersion() && !isOther;
  overlays.show({
    kind: 'element',
    render: (close) => {
      const then = (work: (project: NetworkRecord) => unknown) => () => {
        close();
        work(project);
      };
      const remove = {
        key: 'remove',
        icon: 'shanchu',
        danger: true,
        label: I18n.t(isDeleted ? 'projectV2.delete' : 'projectV2.resoluteNot'),
        onPress: then(onDeleteItem),
      };
      const share = {
        key: 'share',
        icon: 'gongxiang_new',
        label: I18n.t('projectV2.share'),
        onPress: then(onShareItem),
      };
      return (
        <Surface position="bottom" backdropOpacity={0.3} onBackdrop={close} onSwipe={close} label={project.networkName}>
          <OptionList
            title={project.networkName}
            options={isOther || project.isOldVersion ? [remove] : [share, remove]}
            cancel={{ label: I18n.t('common.cancel'), onPress: close }}
          />
        </Surface>
      );
    },
  });
};
