import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Opener = (network: NetworkRecord) => void;

let opener: Opener = ({ lnid }) => console.warn('nobody opens projects', lnid);

/** The list of projects says how one is opened: on site, through the cloud, or by choice. */
export const openProjectsWith = (open: Opener) => {
  opener = open;
};

export const openFoundProject = (network: NetworkRecord) => opener(network);
