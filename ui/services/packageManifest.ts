/** What the servers and saved files call this program. */
export const packageManifest = {
  build: { appId: 'com.norvale.quoncloud.client.desktop', productName: 'Tessaly' },
};
