import { OptionList } from '#/components/overlay/OptionList';
import { Surface } from '#/components/overlay/Surface';
import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { projectMenu } from './projectMenu';

/** Shows a project's menu as a sheet, for users who don't swipe its row. */
export const showActions = (project: NetworkRecord): void => {
  overlays.show({
    kind: 'element',
    render: (close) => (
      <Surface position="bottom" backdropOpacity={0.3} onBackdrop={close} onSwipe={close} label={project.networkName}>
        <OptionList
          title={project.networkName}
          options={projectMenu(project).map(({ run, ...option }) => ({
            ...option,
            onPress: () => {
              close();
              run(project);
            },
          }))}
          cancel={{ label: I18n.t('common.cancel'), onPress: close }}
        />
      </Surface>
    ),
  });
};
