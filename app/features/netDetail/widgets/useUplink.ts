import { useRead } from '#/core/useRead';
import { kestroNetworkConnect } from '#/services/device/enrolment';
import type { DetailWidgetProps } from './DetailWidgetProps';

const EVERY = 60000;

/** Whether the network is cut off from the Internet, which its main device tells on site. What is unknown is not cut. */
export const useUplink = ({ network, fromNimbo }: DetailWidgetProps) => {
  const { data, error } = useRead(
    ['uplink', network.lnid, `${fromNimbo}`],
    async () => ({
      isCut: !fromNimbo && (await kestroNetworkConnect(network.kestroUserToken, true)).data?.connnected === 'false',
    }),
    fromNimbo ? undefined : EVERY,
  );
  return { isCut: !error && !!data?.isCut };
};
