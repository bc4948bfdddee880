import { testPages } from './testPages';

testPages({
  library: { lnid: 'citylibrary001', site: 'kuma', roads: ['', 'Optimise Wi-Fi', 'All tools > Wi-Fi'] },
  campus: {
    lnid: 'lakesidecamp01',
    site: 'kuma',
    roads: [
      '',
      'tab Community',
      'tab Community > Doors',
      'tab Community > Doors > tab Cameras',
      'tab Community > Doors > 601',
      'Optimise Wi-Fi',
      'Optimise Wi-Fi > Log',
      'Devices online',
      'AC-K10, > Controller',
      'AC-K10, > Controller > tab Access points',
      'AC-K10, > Controller > tab Clients',
      'AC-K10, > Controller > tab Device log',
      'AP-K4, > Hall 1',
      'AP, > Lecture hall 1',
      'All tools > Wi-Fi',
    ],
  },
  'campus, made on the pages of the cloud': {
    lnid: 'old_1375',
    site: 'kuma',
    begin: ({ networks }) => {
      for (const { groupId, documents } of networks) documents.isNameless = groupId === 1375;
    },
    roads: ['', 'All tools > Wi-Fi', 'All tools > Wi-Fi > Lakeside Campus', 'All tools > Roaming'],
  },
  market: { lnid: 'markethall0001', site: 'kuma', roads: ['', 'Optimise Wi-Fi'] },
  museum: {
    lnid: 'sciencemuseum1',
    site: 'kuma',
    roads: [
      '',
      'Devices online',
      'Switches, > Core chassis',
      'Switches, > Core chassis > tab Device log',
      'Switches, > Gallery switch',
      'Optimise Wi-Fi',
      'Optimise Wi-Fi > Next',
      'All tools > Wi-Fi',
    ],
  },
});
