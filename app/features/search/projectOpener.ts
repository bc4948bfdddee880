import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** `failure`: what the user is told when the cloud does not let him in. */
type Opener = (network: NetworkRecord, failure: string) => void;

let opener: Opener = ({ lnid }) => console.warn('nobody opens projects', lnid);

let listMore: () => NetworkRecord[] = () => [];

/**
 * The list of projects says how one is opened: on site, through the cloud, or by choice. `list`: those that it has besides
 * the networks.
 */
export const openProjectsWith = (open: Opener, list = listMore) => {
  opener = open;
  listMore = list;
};

export const moreProjects = () => listMore();

export const openFoundProject: Opener = (network, failure) => opener(network, failure);
