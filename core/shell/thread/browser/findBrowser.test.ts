/*
 * Checks which path findBrowser picks for a given platform, environment and set of installed
 * files. All four are passed in, so neither the disk nor the system that runs the tests has a say,
 * and Windows paths can be checked anywhere.
 */
import { describe, expect, it } from 'vitest';
import { findBrowser } from './findBrowser.mjs';

/**
 * The folder "ProgramFiles(x86)" is left out, so these cases also pass through the skipping of
 * folders that are not set.
 */
const windowsFolders = { ProgramFiles: 'C:\\Program Files', LOCALAPPDATA: 'C:\\Users\\ann\\AppData\\Local' };

describe('findBrowser', () => {
  // The order within `installed` has no influence. In the first case chromium wins although
  // google-chrome is listed before it, because findBrowser goes through its own names first and
  // through the folders of the PATH for each name.
  it.each([
    {
      name: 'the first on the PATH',
      platform: 'linux',
      env: { PATH: '/usr/local/bin:/usr/bin' },
      installed: ['/usr/bin/google-chrome', '/usr/bin/chromium', '/snap/bin/chromium'],
      found: '/usr/bin/chromium',
    },
    {
      name: 'a usual place when the PATH has none',
      platform: 'linux',
      env: { PATH: '/usr/bin' },
      installed: ['/opt/google/chrome/chrome'],
      found: '/opt/google/chrome/chrome',
    },
    {
      name: 'a confined one only when there is no other',
      platform: 'linux',
      env: { PATH: '/snap/bin:/usr/bin' },
      installed: ['/snap/bin/chromium', '/usr/bin/microsoft-edge'],
      found: '/usr/bin/microsoft-edge',
    },
    {
      name: "Ubuntu's script for a confined one only when there is no other",
      platform: 'linux',
      env: { PATH: '/usr/bin' },
      installed: ['/usr/bin/chromium-browser', '/usr/bin/google-chrome'],
      found: '/usr/bin/google-chrome',
    },
    {
      name: 'the setting, as a path with spaces',
      platform: 'linux',
      env: { PATH: '/usr/bin', ZEZAR_BROWSER: '/home/ann/my tools/chromium' },
      installed: ['/usr/bin/chromium', '/home/ann/my tools/chromium'],
      found: '/home/ann/my tools/chromium',
    },
    {
      name: 'the setting, as a name',
      platform: 'linux',
      env: { PATH: '/usr/bin', ZEZAR_BROWSER: 'microsoft-edge' },
      installed: ['/usr/bin/chromium', '/usr/bin/microsoft-edge'],
      found: '/usr/bin/microsoft-edge',
    },
    {
      name: 'nothing when the one that was named is missing',
      platform: 'linux',
      env: { PATH: '/usr/bin', ZEZAR_BROWSER: 'vivid' },
      installed: ['/usr/bin/chromium'],
      found: undefined,
    },
    {
      name: 'an application of macOS',
      platform: 'darwin',
      env: { PATH: '/usr/bin', HOME: '/Users/ann' },
      installed: ['/Users/ann/Applications/Chromium.app/Contents/MacOS/Chromium'],
      found: '/Users/ann/Applications/Chromium.app/Contents/MacOS/Chromium',
    },
    {
      name: 'a program of Windows',
      platform: 'win32',
      env: { Path: 'C:\\Windows', ...windowsFolders },
      installed: ['C:\\Users\\ann\\AppData\\Local\\Google\\Chrome\\Application\\chrome.exe'],
      found: 'C:\\Users\\ann\\AppData\\Local\\Google\\Chrome\\Application\\chrome.exe',
    },
    {
      name: 'the setting, as a name on Windows',
      platform: 'win32',
      env: { Path: 'C:\\Windows;D:\\tools', ZEZAR_BROWSER: 'msedge', ...windowsFolders },
      installed: ['D:\\tools\\msedge.exe'],
      found: 'D:\\tools\\msedge.exe',
    },
    { name: 'nothing', platform: 'linux', env: {}, installed: [], found: undefined },
  ])('finds $name', ({ platform, env, installed, found }) => {
    // Paths are compared as exact text, so a wrong separator or a missing ".exe" makes a case
    // fail.
    const exists = (file: string) => installed.some((program) => program === file);
    // Stands for a script with an ordinary name that starts the confined browser. chromium-browser
    // comes before google-chrome among the names, so only this text makes findBrowser pass it
    // over. Other files read as empty, which counts as not confined.
    const readStart = (file: string) =>
      file.endsWith('/chromium-browser') ? '#!/bin/sh\nexec /snap/bin/chromium "$@"\n' : '';
    expect(findBrowser({ env, platform, exists, readStart })).toBe(found);
  });
});
