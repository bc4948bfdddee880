import { ActionSheet } from '#/components/kit/ActionSheet';
import { I18n } from '#/core/text/I18n';

/** Lets the user choose in a sheet. Cancelling it clears an earlier choice. */
export const chooseFrom = <T>(
  title: string,
  list: readonly T[],
  nameOf: (item: T) => string,
  onChoose: (item: T | undefined) => void,
): void => {
  const options = [...list.map(nameOf), I18n.t('Common.Cancel')];
  ActionSheet.showActionSheetWithOptions({ title, options, cancelButtonIndex: list.length }, (index) =>
    onChoose(list[index]),
  );
};
