#!/usr/bin/env python3
"""Checks the game's tables, texts, level recipes and server schedule: loads their CSV files and runs each module of checks/.

  check.py             all findings, or "all tables hold"
  check.py economy     only checks/economy.py
  check.py -v          also the notes (simulations, counts) that a module prints through `note`

A module has `check(tables) -> list of findings`. A finding is a text or a tuple (file, row id, column, text);
row id and column may be None. `tables` maps a class name ("LevelInfo") to a Table:
  t.columns            column names          t.rows      list of dicts (texts as written)
  t.by_id              id text -> row        t.name      file name without .csv
  t.int(row, col)      0 when empty          t.float(row, col)
  t.ints(row, col)     list at "|"           t.texts(row, col), t.floats(row, col)
RewardSetInfo also holds the rows of RewardSetInfo.activities.csv, as in the packed game."""
import glob, importlib.util, os, subprocess, sys, tempfile

sys.dont_write_bytecode = True

HERE = os.path.dirname(os.path.realpath(__file__))
sys.path.append(os.path.join(HERE, 'generate'))
import sheets

FOLDERS = 'tables', 'texts', 'levels', 'server'
VERBOSE = '-v' in sys.argv
places = {}                                                           # (table, row id) -> "texts.csv:12"


def note(text):
    if VERBOSE:
        print(text)


class Table:
    def __init__(self, name, columns, rows):
        self.name, self.columns, self.rows = name, columns, rows
        self.key = columns[0] if columns else 'id'
        self.by_id = {}
        for r in rows:
            self.by_id.setdefault(r[self.key], r)

    def texts(self, row, col):
        return [p for p in (row.get(col) or '').split('|') if p != '']

    def ints(self, row, col):
        return [int(p) for p in self.texts(row, col)]

    def floats(self, row, col):
        return [float(p) for p in self.texts(row, col)]

    def int(self, row, col):
        return int(row.get(col) or 0)

    def float(self, row, col):
        return float(row.get(col) or 0)


def read(path, findings):
    name = os.path.basename(path)[:-4]
    lines = sheets.lines(path)
    if not lines:
        findings.append((name, None, None, 'file is empty'))
        return Table(name, ['id'], [])
    columns, rows, seen = lines[0][1], [], set()
    for n, cells in lines[1:]:
        if len(cells) != len(columns):
            findings.append((name, cells[0] if cells else None, None, f'line {n} has {len(cells)} cells, the header {len(columns)}'))
            cells = (cells + [''] * len(columns))[:len(columns)]
        if cells[0] in seen and columns[0] in ('id', 'Key'):
            findings.append((name, cells[0], columns[0], f'line {n} repeats the id'))
        seen.add(cells[0])
        places[name, cells[0]] = f'{name}.csv:{n}'
        rows.append(dict(zip(columns, cells)))
    return Table(name, columns, rows)


def load(findings, generated):
    tables, files = {}, {}                                            # files: (table, row id) -> name of the first file with that row
    folders = [os.path.join(HERE, '..', folder) for folder in FOLDERS] + [os.path.join(generated, sub) for sub in ('', 'later', 'server')]
    for path in (path for folder in folders for path in sorted(glob.glob(os.path.join(folder, '*.csv')))):
        t = read(path, findings)
        name = 'texts' if os.path.basename(os.path.dirname(path)) == 'texts' else t.name.split('.')[0]
        places.update({(name, r[t.key]): places[t.name, r[t.key]] for r in t.rows})
        base = tables.get(name)                                       # <name>.<part>.csv and every file of texts continue one table
        if base and base.columns != t.columns:
            findings.append((t.name, None, None, f'header differs from {name}'))
        for r in t.rows:
            if (first := files.setdefault((name, r[t.key]), t.name)) != t.name:
                findings.append((t.name, r[t.key], t.key, f'also in {first}.csv; use that row, or give this one a name or number of its own'))
        tables[name] = Table(name, t.columns, (base.rows if base else []) + t.rows)
    return tables


def main():
    sys.modules['check'] = sys.modules[__name__]                      # modules may `from check import note`
    findings = []
    with tempfile.TemporaryDirectory() as generated:                  # the calendar, as the build makes it
        if subprocess.run([sys.executable, os.path.join(HERE, 'generate', 'activity_calendar.py'), generated]).returncode:
            return 1                                                  # the script has said why
        tables = load(findings, generated)
    wanted = [a for a in sys.argv[1:] if not a.startswith('-')]
    for path in sorted(glob.glob(os.path.join(HERE, 'checks', '*.py'))):
        area = os.path.basename(path)[:-3]
        if area.startswith('_') or (wanted and area not in wanted):
            continue
        spec = importlib.util.spec_from_file_location('checks_' + area, path)
        module = importlib.util.module_from_spec(spec)
        try:
            spec.loader.exec_module(module)
            findings += [f if isinstance(f, tuple) else (area, None, None, f) for f in module.check(tables)]
        except ValueError as e:
            findings.append((area, None, None, f'check stopped at a cell that should hold a number ({e}); the build says where it is'))
        except Exception as e:                                        # a broken check is a finding, not the end
            findings.append((area, None, None, f'check stopped: {type(e).__name__}: {e}'))
            if VERBOSE:
                import traceback
                traceback.print_exc()
    for name, row, column, text in findings:
        print(': '.join([places.get((name, row), name)] + [str(x) for x in (row and f'row {row}', column) if x] + [text]))
    print(f'{len(findings)} findings' if findings else f'all tables hold ({len(tables)} files)')
    return 1 if findings else 0


if __name__ == '__main__':
    sys.exit(main())
