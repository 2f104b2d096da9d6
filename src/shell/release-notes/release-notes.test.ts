import { expect, test } from 'vitest';
import packageJson from '../../../package.json';
import notesInJapanese from '../../../resources/release-notes.ja.json';
import { FakeDesktop } from '../../platform/testing/fake-desktop.ts';
import { RAZAREVO_CHANGELOG } from '../channels/release-notes.ts';
import { setDesktop } from '../desktop.ts';
import { compareVersions, getFinalReleaseNotesForCurrentAppVersion } from './release-notes.ts';

test('this version has its notes, the newest stand first, and every note is a sentence', () => {
  const versions = Object.keys(RAZAREVO_CHANGELOG);
  expect(versions[0]).toBe(packageJson.version);
  expect(versions).toEqual(versions.toSorted((a, b) => compareVersions(b, a)));
  for (const { releaseDate, priority, decommissioned, ...lists } of Object.values(RAZAREVO_CHANGELOG)) {
    expect(releaseDate).toMatch(/^\d{4}-\d\d-\d\d$/);
    for (const note of Object.values(lists).flat()) expect(note).toMatch(/^(\[\w+-\d+\] )?[A-Z].*\.$/);
  }
});

test('every note is there in Japanese, too', () => {
  const shape = (notes: object) =>
    JSON.stringify(notes, (_, value) => (Array.isArray(value) ? value.length : value));
  expect(shape(notesInJapanese)).toBe(shape(RAZAREVO_CHANGELOG));
});

test('notes of versions that are still to come are left out', () => {
  const desktop = new FakeDesktop();
  desktop.version = '1.9.0';
  setDesktop(desktop);
  const record = { releaseDate: '2027-01-01' };
  const notes = { '2.0.0': record, '1.10.0': record, '1.9.0': record, '1.2.11': record };
  expect(Object.keys(getFinalReleaseNotesForCurrentAppVersion(notes))).toEqual(['1.9.0', '1.2.11']);
});
