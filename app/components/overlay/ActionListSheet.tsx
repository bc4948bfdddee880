import { I18n } from '#/core/text/I18n';
import { ModalSheet } from './ModalSheet';
import { OptionList } from './OptionList';

export type Act = { act: string; actName: string; actNameLarge?: string; actFunc?: () => void };

type Props = { visible: boolean; actList: Act[]; onClosed?: () => void };

/**
 * A sheet with actions for what the user has pressed. Each one runs and closes the sheet. `onClosed` has to set
 * `visible` to false.
 */
export const ActionListSheet = ({ visible, actList, onClosed }: Props) => (
  <ModalSheet isOpen={visible} position="bottom" onClosed={onClosed} label={I18n.t('components.more')}>
    {(close) => (
      <OptionList
        options={actList.map(({ act, actName, actNameLarge, actFunc }) => ({
          key: act,
          label: actNameLarge ?? actName,
          note: actNameLarge && actName,
          onPress: () => {
            actFunc?.();
            close();
          },
        }))}
        cancel={{ label: I18n.t('common.cancel'), onPress: close }}
      />
    )}
  </ModalSheet>
);
