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

/** A list of choices that slides up. Closing it without a choice chooses the cancel entry. */
export const ActionSheet = {
  showActionSheetWithOptions: (config: Config, onChoose: (index: number) => void) => {
    const { options, cancelButtonIndex = -1, destructiveButtonIndex, badges, title, message } = config;
    const leave = () => {
      if (cancelButtonIndex >= 0) onChoose(cancelButtonIndex);
    };
    const key: number = showByKey({
      kind: 'element',
      onBack: () => {
        overlays.close(key);
        leave();
        return true;
      },
      render: (close) => {
        const choose = (index: number) => () => {
          close();
          onChoose(index);
        };
        const cancel = () => {
          close();
          leave();
        };
        const label = options[cancelButtonIndex];
        const entries = options.map(
          (text, index): Option => ({
            key: index,
            label: text,
            danger: index === destructiveButtonIndex,
            badge: badges?.find((b) => b.index === index)?.badge,
            onPress: choose(index),
          }),
        );
        return (
          <Surface position="bottom" label={title} onBackdrop={cancel} onSwipe={cancel}>
            <OptionList
              title={title}
              message={message}
              options={entries.filter((_, index) => index !== cancelButtonIndex)}
              cancel={label === undefined ? undefined : { label, onPress: cancel }}
            />
          </Surface>
        );
      },
    });
    return key;
  },
};
