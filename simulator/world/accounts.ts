/** Known to everybody: whatever reaches its addresses on a real chain is taken at once. */
export const SCENE_SEED =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';

/** The accounts of that seed's standard wallet that have a past in the scenes. */
export const SCENE_ACCOUNTS = {
  everyday: {
    coin: 'btc',
    path: "m/84'/0'/0'",
    descriptor:
      'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs',
  },
  savings: {
    coin: 'btc',
    path: "m/84'/0'/1'",
    descriptor:
      'zpub6rFR7y4Q2AijF6Gk1bofHLs1d66hKFamhXWdWBup1Em25wfabZqkDqvaieV63fDQFaYmaatCG7jVNUpUiM2hAMo6SAVHcrUpSnHDpNzucB7',
  },
  older: {
    coin: 'btc',
    path: "m/49'/0'/0'",
    descriptor:
      'ypub6Ww3ibxVfGzLrAH1PNcjyAWenMTbbAosGNB6VvmSEgytSER9azLDWCxoJwW7Ke7icmizBMXrzBx9979FfaHxHcrArf3zbeJJJUZPf663zsP',
  },
  regtest: {
    coin: 'regtest',
    path: "m/84'/1'/0'",
    descriptor:
      'vpub5Y6cjg78GGuNLsaPhmYsiw4gYX3HoQiRBiSwDaBXKUafCt9bNwWQiitDk5VZ5BVxYnQdwoTyXSs2JHRPAgjAvtbBrf8ZhDYe2jWAqvZVnsc',
  },
  eth: { coin: 'eth', path: "m/44'/60'/0'/0/0", descriptor: '0x9858EfFD232B4033E47d90003D41EC34EcaEda94' },
  xrp: { coin: 'xrp', path: "m/44'/144'/0'/0/0", descriptor: 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3' },
} as const;

/** Addresses of other people, to try payments with. */
export const RECEIVERS = {
  btc: 'bc1qsj4pdh05f6m79ggmw2patp4t00ynwq0mnz2847',
  regtest: 'bcrt1q2r7v422gsjl4lw99jvasqmm65qc3dqeqdrx3vk',
  eth: '0x1E0d28fa2d6e1Cc9D7e02F99224008b7E10Ba524',
  xrp: 'riESBm5diCpB6yB5iVZWh9cQKu2extCPX',
  /** Refuses payments without a destination tag, in every scene but the empty one. */
  xrpWithTag: 'rwq3LcTJtF2Gk8vWpbPkqQfQ8mxrk5WfUT',
} as const;
