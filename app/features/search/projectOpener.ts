import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** `failure`: the message if the cloud refuses access. */
type Opener = (network: NetworkRecord, failure: string) => void;

let opener: Opener = ({ lnid }) => console.warn('nobody opens projects', lnid);

let listMore: () => NetworkRecord[] = () => [];

/**
 * Sets how projects are opened: on site, through the cloud, or as the user chooses. `list`: projects that aren't
 * networks.
 */
export const openProjectsWith = (open: Opener, list = listMore) => {
  opener = open;
  listMore = list;
};

export const moreProjects = () => listMore();

export const openFoundProject: Opener = (network, failure) => opener(network, failure);
