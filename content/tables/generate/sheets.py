"""Reads tables, also those that a spreadsheet program has saved, and writes them."""
import csv, os

TABLES = os.path.dirname(os.path.dirname(os.path.realpath(__file__)))


def lines(path):
    """The filled lines with their numbers, first the columns' names."""
    name = os.path.basename(path)
    try:
        with open(path, encoding='utf-8-sig', newline='') as f:       # spreadsheet programs write a mark at the start
            found = [(n, cells) for n, cells in enumerate(csv.reader(f), 1) if any(cells)]
    except UnicodeDecodeError:
        raise SystemExit(f'{name}: some letters are damaged or not in UTF-8; save it as "CSV UTF-8"')
    for separator, words in ((';', 'semicolons'), ('\t', 'tabs')):
        if found and len(found[0][1]) == 1 and separator in found[0][1][0]:
            raise SystemExit(f'{name}: the columns are separated by {words}; save it with commas between them')
    return found


def rows(path):
    (_, columns), *others = lines(path)
    return [dict(zip(columns, cells + [''] * len(columns))) for _, cells in others]


def write(name, columns, rows):
    """`name`: "PropInfo" for a table of the game, or the path of another file, without its ending. `columns` may be one text."""
    with open(os.path.join(TABLES, name + '.csv'), 'w', encoding='utf-8', newline='') as f:
        csv.writer(f, lineterminator='\n').writerows([columns.split() if isinstance(columns, str) else columns, *rows])
