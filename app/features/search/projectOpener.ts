import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** `failure`: what the user is told when the cloud does not let him in. */
type Opener = (network: NetworkRecord, failure: string) => void;

let opener: Opener = ({ lnid }) => console.warn('nobody opens projects', lnid);

/** The list of projects says how one is opened: on site, through the cloud, or by choice. */
export const openProjectsWith = (open: Opener) => {
  opener = open;
};

export const openFoundProject: Opener = (network, failure) => opener(network, failure);
