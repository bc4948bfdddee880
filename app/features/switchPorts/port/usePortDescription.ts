import { useState } from 'react';
import { askName } from '#/components/overlay/askName';
import { reportSwitchChange } from '#/components/switch/switchPage';
import { Unanswered } from '#/core/changes/ensureSuccess';
import { useWrite } from '#/core/changes/useWrite';
import { toast } from '#/core/helpers/toast';
import { type ScreenProps, setParams } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { describePort } from '#/model/switch/savePort';
import { validateName } from '#/model/validateName';
import { trackPort } from './shownPort';

/**
 * Returns a function that asks the user for a port's description, and saves it. `shownDescription`: the one that the
 * switch's page has last read.
 */
export const usePortDescription = (route: ScreenProps<'DevDetailPortInfo'>['route'], shownDescription = '') => {
  const t = I18n.t;
  const { params } = route;
  const { item, selPortData } = params;
  // The new description, until the switch's page has read it.
  const [newDescription, setNewDescription] = useState<string>();
  /**
   * Saves the port's description, and makes it the title of the page. Until the switch's page has read it,
   * `newDescription` stands in for the old one.
   */
  const write = useWrite(
    async (description: string) => {
      try {
        await describePort(params, selPortData, description);
      } catch (error) {
        // The description may have been saved.
        if (error instanceof Unanswered) void reportSwitchChange('bzSet');
        throw error;
      }
      setNewDescription(description);
      void reportSwitchChange('bzSet').then(
        (isRead) => isRead && setNewDescription((current) => (current === description ? undefined : current)),
      );
      return description;
    },
    [],
    (title) => {
      setParams(route, { title });
      toast.showCenterTips(t('switch.portNoteSus'));
    },
  );

  /** Asks for the description. Refuses the present one. */
  const askDescription = () => {
    trackPort(params, t('switch.portNote'));
    const name = newDescription ?? shownDescription;
    const check = (text: string) =>
      text === name ? t('switch.newPortNoteInput') : (validateName(text, 'description').message ?? '');
    askName({
      title: t('switch.portNote'),
      id: `${item.serialNumber} ${selPortData.port}`,
      name,
      check,
      onConfirm: write.run,
    });
  };
  return { askDescription, isBusy: write.isBusy };
};
