/*
 * Shows one of two paged lists, both read from the cloud by the controller's serial number. `type`
 * decides which function reads a page, which text stands for an empty list, and how an entry is
 * drawn.
 */
import { DeviceRow } from '#/components/device/DeviceRow';
import { macText } from '#/core/helpers/mac';
import { navigate } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { getAcStaListPage } from '#/services/cloud/clients';
import { fetchAcFitApList } from '#/services/cloud/devices';
import type { DevicePage } from '../common/devicePage';
import { deviceKey } from '../common/useDevice';
import { recordOf } from './fitPoint';
import { PagedRows } from './PagedRows';
import { StaRow } from './StaRow';

/**
 * Lists the access points that a controller manages (`type` "ap"), or the clients of all of them ("sta"). A press opens
 * the entry's page.
 */
export function AcApStaList({ page, type }: { page: DevicePage; type: 'ap' | 'sta' }) {
  const t = I18n.t;
  const { network, item } = page;
  // Identifies the controller in both reads, and goes along to an access point's page, which reads
  // the point at this controller.
  const { serialNumber: sn } = item;
  // The type at the end keeps the two lists apart, as both are named after the same device.
  const listProps = { network, name: [...deviceKey(page), type] };
  if (type === 'sta') {
    return (
      <PagedRows
        {...listProps}
        readPage={(pageNumber) => getAcStaListPage({ sn, page: pageNumber })}
        empty={t('netInfo.noClients')}
      >
        {(client) => <StaRow client={client} />}
      </PagedRows>
    );
  }
  return (
    <PagedRows
      {...listProps}
      readPage={(pageNumber) => fetchAcFitApList({ sn, page: pageNumber })}
      empty={t('devDetailIntl.noPoints')}
    >
      {(point) => {
        // The row and the page that it opens get the same record, so the page has something to
        // show before its own read is done. An entry without a serial number just lacks that note.
        const record = recordOf(point);
        return (
          <DeviceRow
            device={record}
            notes={[
              point.ip,
              labelled(I18n.t('devDetailIntl.mac1'), macText(point.mac)),
              point.sn && labelled(I18n.t('devDetailIntl.sn1'), point.sn),
            ]}
            onPress={() => navigate('FitAPDetailInfoEn', { network, fromNimbo: true, item: record, controller: sn })}
          />
        );
      }}
    </PagedRows>
  );
}
