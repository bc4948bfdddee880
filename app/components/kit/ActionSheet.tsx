import type { ReactNode } from 'react';
import { overlays } from '#/core/overlays';
import { showByKey } from '../overlay/ask';
import { type Option, OptionList } from '../overlay/OptionList';
import { Surface } from '../overlay/Surface';

type Config = {
  options: string[];
  cancelButtonIndex?: number;
  destructiveButtonIndex?: number;
  badges?: { index: number; badge: ReactNode }[];
  title?: string;
  message?: string;
};

type ChoicesProps = { config: Config; onChoose: (index: number) => void; onCancel: () => void };

/** Shows a sheet from which the user chooses one option. The option that cancels stands apart from the others. */
function Choices({ config, onChoose, onCancel }: ChoicesProps) {
  const { options, cancelButtonIndex = -1, destructiveButtonIndex, badges, title, message } = config;
  const entries = options.map(
    (label, index): Option => ({
      key: index,
      label,
      danger: index === destructiveButtonIndex,
      badge: badges?.find((badge) => badge.index === index)?.badge,
      onPress: () => onChoose(index),
    }),
  );
  const cancelLabel = options[cancelButtonIndex];
  return (
    <Surface position="bottom" label={title} onBackdrop={onCancel} onSwipe={onCancel}>
      <OptionList
        title={title}
        message={message}
        options={entries.filter((_, index) => index !== cancelButtonIndex)}
        cancel={cancelLabel === undefined ? undefined : { label: cancelLabel, onPress: onCancel }}
      />
    </Surface>
  );
}

export const ActionSheet = {
  /** Shows a list of choices that slides up. Closing it without a choice chooses the cancel entry. */
  showActionSheetWithOptions: (config: Config, onChoose: (index: number) => void) => {
    const { cancelButtonIndex = -1 } = config;
    const chooseCancel = () => {
      if (cancelButtonIndex >= 0) onChoose(cancelButtonIndex);
    };
    const key: number = showByKey({
      kind: 'element',
      onBack: () => {
        overlays.close(key);
        chooseCancel();
        return true;
      },
      render: (close) => (
        <Choices
          config={config}
          onChoose={(index) => {
            close();
            onChoose(index);
          }}
          onCancel={() => {
            close();
            chooseCancel();
          }}
        />
      ),
    });
    return key;
  },
};
