import type { Folder, Volume } from './drive';
import type { House } from './house';
import type { Enterprise, Person } from './world';

/** A file for each icon, and names that have to be encoded in addresses. */
const FILES =
  '照片.jpg|日志.zip|page.html|readme.txt|合同.docx|预算.xlsx|介绍.pptx|制度.pdf|演示.mp4|录音.mp3|安装程序.exe|海报.psd|数据.dat|a+b.txt|100%.txt|#1 方案.txt|甲&乙.txt|"引号".txt|v3.5.1.final.txt';

/** The content of an enterprise's drive at the start, most of it for the first person. */
export function fillDrive(enterprise: Enterprise, { drive, files: { sample } }: House, people: Person[]) {
  const [hero, friend] = people;
  const colleagues = [...enterprise.positions.keys()].slice(4, 12);
  const addFolder = (volume: Volume, parent: Folder, name: string) =>
    drive.make(volume.root.owner, name, parent, volume);
  const addFile = (volume: Volume, parent: Folder, name: string, wanted?: number) =>
    drive.make(volume.root.owner, name, parent, volume, sample(name, wanted));

  for (const person of people) {
    const own = drive.makeVolume(enterprise, 'private', person.id, person.name);
    if (person !== hero) continue;
    for (const name of FILES.split('|')) addFile(own, own.root, name);
    addFile(own, own.root, '旧系统导入.txt').isImported = true;
    addFile(own, own.root, '会议录像备份.log', 120 * 2 ** 20);
    for (let number = 1; number <= 12; number++) addFolder(own, own.root, `项目 ${String(number).padStart(2, '0')}`);
    let folder = own.root;
    for (const name of ['一层', '二层', '三层', '四层', '五层']) folder = addFolder(own, folder, name);
    addFile(own, folder, '在最里面.txt');
    const many = addFolder(own, own.root, '一万个文件');
    for (let number = 1; number <= 10_000; number++) addFile(own, many, `记录 ${number}.txt`, 100 + number);
    own.total = drive.sizeOf(own.root) * 2;
  }

  // The first person's own volume, and three shared by somebody else: one to read, one to write, and one without a
  // group.
  for (const [name, owner, group] of [
    ['部门资料', hero, 0],
    ['公司制度', friend, 2],
    ['设计素材', friend, 1],
    ['外部资料', friend, undefined],
  ] as const) {
    const disk = drive.makeVolume(enterprise, 'public', owner.id, name);
    disk.members = new Set([hero.id, friend.id, ...colleagues]);
    for (const [index, id] of colleagues.entries()) disk.groups[index % 3].members.add(id);
    if (group === undefined) disk.root.othersPrivilege = 4;
    else disk.groups[group].members.add(hero.id);
    addFile(disk, disk.root, '说明.pdf');
    addFile(disk, disk.root, '前同事留下的.docx').owner = '2000001';
    addFolder(disk, disk.root, '资料');
    Object.assign(addFolder(disk, disk.root, '只进不出'), { owner: colleagues[0], othersPrivilege: 2, groups: {} });
  }
}
