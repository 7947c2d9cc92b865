/*
 * Builds the flat ESLint configuration, in which most entries say what the files of one folder may
 * not import. `mayUse` turns pairs of import patterns and a message into one entry, and
 * `standsAlone` makes two such entries for a folder, one for each depth, since the way out is
 * `../` in the first and `../../` in the second. The `no…` constants are those pairs, shared by
 * the lists further down. ESLint doesn't merge a rule's options: where several entries set the
 * same rule for a file, the last one holds alone, so the order of the entries matters.
 */
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** Which folder may use which: the map of the house in ARCHITECTURE.md, kept true by the linter. */
const mayUse = (files, forbidden) => ({
  files,
  rules: {
    '@typescript-eslint/no-restricted-imports': [
      'error',
      { patterns: forbidden.map(([group, message]) => ({ group, message })) },
    ],
  },
});

/** A folder, with folders of one level in it, that uses no file outside itself. Its tests may. */
const standsAlone = (folder, message, others = []) =>
  [
    [`${folder}/*.ts`, '../*'],
    [`${folder}/*/*.ts`, '../../*'],
  ].map(([files, outside]) => ({
    ...mayUse([files], [[[outside, ...others], message], noElectron]),
    ignores: ['**/*.spec.ts'],
  }));

/**
 * Patterns work as in .gitignore, where a later `!` takes back an earlier match:
 * `../src/main/main` is refused, but the built `../dist/main/main.cjs` may be loaded.
 */
const noMain = [['**/main/**', '!**/dist/main/**'], 'The service process is reached over channels only.'];
const noRenderer = [['**/renderer/**'], 'Pages are reached over channels only.'];
const noPreload = [['**/preload/**'], 'The window bridge is used by pages, over `appBridge`.'];
const noSimulator = [['**/simulator/**'], 'Product code does not know that it is being simulated.'];
const noHandlers = [['**/main-renderer-events/**'], 'Services know nothing of what pages ask.'];
const noServices = [['**/services/**'], 'Services stand on this, not the other way round.'];
/**
 * Both patterns belong to one message; the second is for entry points such as `electron/main`. The
 * lists for src/main and src/preload leave this pair out.
 */
const noElectron = [
  ['electron', 'electron/*'],
  'Only the service process and the window bridge use the shell.',
];

/**
 * A file in src/main/services matches the entry for src/main and then its own, and only the
 * latter's import list counts. That is why the narrower lists repeat the wider one: a new ban for
 * all of src/main has to go into each of its three lists. The bans under `no-restricted-syntax`
 * are another rule, so they hold beside these lists. An entry with nothing but `ignores`, like the
 * first, takes files out of linting altogether.
 */
export default tseslint.config(
  { ignores: ['**/dist/**', '**/node_modules/**', '.angular/**', 'test-results/**'] },
  {
    files: ['**/*.ts'],
    extends: [tseslint.configs.recommended],
    rules: {
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      'no-console': 'error',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      '@typescript-eslint/no-floating-promises': 'error',
      // Angular awaits no life-cycle method, and doesn't mind a promise either.
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: { inheritedMethods: false } }],
      '@typescript-eslint/no-deprecated': 'error',
    },
    languageOptions: { parserOptions: { projectService: true } },
  },
  mayUse(['src/shared/**/*.ts'], [noMain, noRenderer, noPreload, noSimulator, noElectron]),
  mayUse(['src/main/**/*.ts'], [noRenderer, noPreload, noSimulator]),
  mayUse(['src/main/services/**/*.ts'], [noRenderer, noPreload, noSimulator, noHandlers]),
  mayUse(
    ['src/main/{channels,helpers,environments}/**/*.ts'],
    [noRenderer, noPreload, noSimulator, noHandlers, noServices],
  ),
  {
    files: ['src/main/**/*.ts'],
    ignores: ['src/main/channels/channels.ts', '**/*.spec.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ImportSpecifier[imported.name="ipcMain"]',
          message: 'Pages are answered through main/channels, which listens to our pages only.',
        },
        {
          selector:
            'ImportDeclaration[source.value="node:fs/promises"] ImportSpecifier[imported.name=/^(rename|rm|unlink)$/]',
          message: 'On Windows a new file may be held: use `move`, `remove` and `cleanUp` of file-helpers.',
        },
        {
          selector: 'ImportSpecifier[imported.name="tmpdir"]',
          message: 'Other users may write there, too: use `makeWorkFolder` of work-folder.',
        },
      ],
    },
  },
  mayUse(['src/preload/**/*.ts'], [noMain, noRenderer, noSimulator]),
  mayUse(['src/renderer/**/*.ts'], [noMain, noPreload, noSimulator, noElectron]),
  ...standsAlone('src/renderer/app/controls', 'Controls know no device, channel or page.', ['@shared/*']),
  ...standsAlone('src/renderer/app/window', 'The window knows nothing of what it shows.'),
  mayUse(['simulator/**/*.ts'], [noMain, noRenderer]),
  {
    files: ['src/renderer/**/*.ts'],
    extends: [angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      // Angular's injected classes must be imported as values.
      '@typescript-eslint/consistent-type-imports': 'off',
    },
  },
  {
    files: ['src/renderer/**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
  },
  { files: ['scripts/**', 'simulator/**', 'tests/**'], rules: { 'no-console': 'off' } },
);
