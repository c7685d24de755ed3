import { expect, test } from 'vitest';
import { lightAppCenter, read } from '../../shared/records';
import * as apps from './lightApps';
import { openTemporary } from './temporary.fixture';

test('the app center comes back as its server gave it, and finds each app once', () => {
  const db = openTemporary();
  expect(apps.findLightAppCenterData(db)).toEqual({ categories: [], ads: null });

  const mail = { id: '7', app_name: 'MAIL', is_sso: 1, uri: 'https://mail.test' };
  const discount = { id: '8', app_name: '优惠', note: '100% of_it' };
  const categories = [
    { categoryID: 'b', categoryName: 'Office', appList: [mail, discount] },
    { categoryID: 'a', categoryName: 'Empty' },
    { categoryID: 'c', categoryName: 'Often used', appList: [mail] },
  ];
  apps.saveLightAppCenterData(db, { categories, ads: [] });
  apps.saveLightAppCenterData(db, { categories: [] });
  expect(apps.findLightAppCenterData(db)).toMatchObject({
    categories: [
      { categoryID: 'b', appList: [{ ...mail, category_id: 'b' }, discount] },
      { categoryID: 'a', appList: [] },
      { categoryID: 'c', appList: [{ id: '7', category_id: 'c' }] },
    ],
    ads: [],
  });
  for (const [keyword, found] of [
    ['mail', ['7 b']],
    ['%', ['8 b']],
    ['_', ['8 b']],
    ['0%of', []],
  ] as const)
    expect(apps.getAppByKeyword(db, keyword).map(({ id, category_id }) => `${id} ${category_id}`)).toEqual(found);
});

test('categories without an id, or with that of another one, keep their own apps', () => {
  const db = openTemporary();
  const ids = [null, '3', '', '3', undefined];
  const said = ids.map((categoryID, place) => ({ categoryID, appList: [{ id: place }] }));
  const center = read(lightAppCenter, { categories: said });
  apps.saveLightAppCenterData(db, center);
  const stored = read(lightAppCenter, apps.findLightAppCenterData(db));
  expect(stored.categories.map(({ appList }) => appList.map(({ id }) => id))).toEqual([
    ['0'],
    ['1'],
    ['2'],
    ['3'],
    ['4'],
  ]);
  expect(stored.categories.map(({ categoryID }) => categoryID)).toEqual(
    center.categories.map(({ categoryID }) => categoryID),
  );
});

test('chosen apps and tabs are replaced as a whole, by something', () => {
  const db = openTemporary();
  expect(apps.findMainTabMenus(db)).toBeUndefined();
  for (const name of ['first', 'second']) {
    apps.saveCommonLightApplications(db, [{ id: '9', app_name: name }, { id: '2' }, { id: '9', app_name: 'again' }]);
    apps.saveMainTabMenus(db, { name, tabs: [{ url: 'native://drive' }], version: '3', lastUpdate: 1700000000000 });
  }
  apps.saveCommonLightApplications(db, []);
  apps.saveMainTabMenus(db, undefined);
  expect(apps.findCommonLightApplications(db)).toMatchObject([{ id: '9', app_name: 'second' }, { id: '2' }]);
  expect(apps.findMainTabMenus(db)).toMatchObject({
    name: 'second',
    tabs: [{ url: 'native://drive' }],
    version: '3',
    last_update: 1700000000000,
  });
});
