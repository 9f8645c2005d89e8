#!/usr/bin/env python3
"""Writes GoodModelInfo, ModelCollectionInfo and UnlockModesInfo from the goods' descriptions.

  goods.py [folder]      default: content/goods

One JSON file a series: {"series": ..., "goods": [{"id", "name", "series", "w", "h", "gold", ...}]}, w and h in grid units.
Ids: series number x 100 + place in its file, so add new goods at the END of a file and new series at the end of ORDER."""
import csv, glob, json, os, sys

HERE = os.path.dirname(os.path.realpath(__file__))
TABLES = os.path.dirname(HERE)

# series in the order in which the player meets them; the title is a localisation key
ORDER = [('pantry', 'Pantry'), ('bakery', 'Bakery'), ('garden', 'Garden'), ('toys', 'Toy Shelf'),
         ('home', 'Cosy Home'), ('party', 'Party'), ('seaside', 'Seaside'), ('winter', 'Winter')]
STARTERS = {'pantry': 6, 'bakery': 6, 'garden': 4}    # known from the first level on: so many goods of these series
# new goods are shown after so many passed levels, three at a time; the gaps grow slowly
STEPS = [3, 6, 10, 14, 19, 24, 30, 37, 45, 54, 64, 76, 90, 105, 119]
SHOWN = (3, 6, 8)                                     # the window that shows new goods has these many places
# background n + 2 after so many passed levels (1 is there from the start); the last one must be a full hundred
BACKGROUNDS = [6, 12, 20, 28, 36, 45, 55, 65, 75, 87, 100]
SERIES_REWARD = 201                                   # RewardSetInfo 201 = first series, 202 = second, ...


def read(folder):
    goods = {}
    for path in sorted(glob.glob(os.path.join(folder, '*.json'))):
        with open(path, encoding='utf-8') as f:
            data = json.load(f)
        if isinstance(data, dict) and isinstance(data.get('goods'), list):
            for g in data['goods']:
                goods.setdefault(g.get('series') or data['series'], []).append(g)
    return goods


def mixed(goods):
    """Order of unlocking: neighbours differ in width, so that every step helps every size."""
    left, out = list(goods), []
    while left:
        last = [g['w'] for g in out[-2:]]
        out.append(left.pop(next((i for i, g in enumerate(left) if g['w'] not in last), 0)))
    return out


def write(name, columns, rows):
    with open(os.path.join(TABLES, name + '.csv'), 'w', newline='', encoding='utf-8') as f:
        w = csv.writer(f, lineterminator='\n')
        w.writerow(columns)
        w.writerows(rows)


def unlocks(names, goods, ids):
    """Passed levels -> ids of the models that become known. Threes, and one or two eights at the end so that nothing is left over."""
    known = {s: mixed(goods[s]) for s in names}
    rows = {0: [ids[g['id']] for s in names for g in known[s][:STARTERS.get(s, 0)]]}
    queue = [ids[g['id']] for s in names for g in known[s][STARTERS.get(s, 0):]]
    eights = {0: 0, 1: 2, 2: 1}[len(queue) % 3]
    sizes = [3] * ((len(queue) - 8 * eights) // 3) + [8] * eights
    if len(queue) < 8 * eights or len(sizes) > len(STEPS):
        sys.exit(f'{len(queue)} goods to unlock do not fit the {len(STEPS)} steps: change STEPS')
    for level, size in zip(STEPS, sizes):
        rows[level], queue = queue[:size], queue[size:]
    return rows


def main():
    folder = sys.argv[1] if len(sys.argv) > 1 else os.path.join(TABLES, '..', 'goods')
    goods = read(folder)
    if not goods:
        sys.exit('no goods found in ' + folder)
    names = [s for s, _ in ORDER if s in goods] + sorted(s for s in goods if s not in dict(ORDER))
    number = {s: n for n, (s, _) in enumerate(ORDER, 1)}
    for s in names:
        number.setdefault(s, len(number) + 1)
    ids, models = {}, []
    for s in names:
        for place, g in enumerate(goods[s], 1):
            if g['id'] in ids:
                sys.exit(f'{g["id"]} is described twice')
            ids[g['id']] = number[s] * 100 + place
            models.append([ids[g['id']], g['id'], number[s], g['h'], g['w'], int(bool(g.get('gold'))), 0, ''])
    write('GoodModelInfo', ['id', 'modeName', 'modeSeries', 'modeHeight', 'modeWidth', 'isCanGold', 'isRare', 'getWay'], models)
    write('ModelCollectionInfo', ['id', 'bgName', 'iconName', 'windownName', 'windownTitle', 'titleName', 'modeSeries', 'activity', 'reward'],
          [[number[s], f'SeriesTile_{s}', goods[s][0]['id'], f'SeriesWindow_{s}', f'SeriesTitle_{s}', dict(ORDER).get(s, s.title()),
            '|'.join(str(ids[g['id']]) for g in goods[s]), 0, SERIES_REWARD + number[s] - 1] for s in names])
    rows = unlocks(names, goods, ids)
    backgrounds = {0: 1, **{level: n for n, level in enumerate(BACKGROUNDS, 2)}}
    write('UnlockModesInfo', ['id', 'unlockModes', 'unlockBG', 'isCanShow'],
          [[level, '|'.join(map(str, rows.get(level, []))), backgrounds.get(level, 0), int(level > 0 and len(rows.get(level, [])) in SHOWN)]
           for level in sorted({*rows, *backgrounds})])
    print(f'{len(models)} goods in {len(names)} series, the last ones after level {max(rows)}')


if __name__ == '__main__':
    main()
