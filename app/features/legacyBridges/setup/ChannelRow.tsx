/*
 * Shows the current channel in a row that opens a list picker. Only the open state is kept here;
 * the chosen channel goes to `onChange` and comes back as `value`.
 */
import { useState } from 'react';
import { ListPickerModal } from '#/components/overlay/ListPickerModal';
import { Row } from '#/components/screen/Row';
import { I18n } from '#/core/text/I18n';
import { channelName, channelsOf } from './settings';

type Props = { band: string; value: string; onChange: (channel: string) => void };

/** Shows the channel of a wireless bridge's link, and lets the user choose another one of its band. */
export function ChannelRow({ band, value, onChange }: Props) {
  const [isOpen, setOpen] = useState(false);
  // If the band has no channels, the row gets no press handler and the list can't be opened.
  const channels = channelsOf({ type: band });
  return (
    <>
      <Row
        icon="access-point"
        title={I18n.t('common.channel')}
        note={I18n.t('netBridgeMng.defaultAdvice')}
        value={channelName(value)}
        onPress={channels.length ? () => setOpen(true) : undefined}
      />
      <ListPickerModal
        isOpen={isOpen}
        modalTitle={I18n.t('common.channel')}
        initItem={channelName(value)}
        dataList={channels.map(channelName)}
        onCloseModal={(_, choice) => {
          setOpen(false);
          // The list shows names in the order of `channels`, so the index leads back to the raw
          // value: `scrollIndex` 1 gives `channels[1]`. Closing without a choice changes nothing.
          const chosenChannel = choice && channels[choice.scrollIndex];
          if (chosenChannel) onChange(chosenChannel);
        }}
      />
    </>
  );
}
