/** Where the maker's internal services are found. */
export const adminSettings = {
  /** Without a closing slash. */
  shareServer: {
    production: 'http://share.tarvola.example',
    staging: 'http://share-staging.tarvola.example',
    development: 'http://localhost:3000',
  },
  /** Tried in order. Each folder stands under the file server's name and under its address. */
  dataFolders: {
    production: [
      String.raw`\\files.tarvola.example\data\Collars`,
      String.raw`\\192.0.2.10\data\Collars`,
      String.raw`\\files.tarvola.example\archive\Collars`,
      String.raw`\\192.0.2.10\archive\Collars`,
    ],
    test: [String.raw`\\files.tarvola.example\test\Collars`, String.raw`\\192.0.2.10\test\Collars`],
  },
  logonDomain: 'QUILLMARK',
};
