"""What the main road promises its players, judged by the measured rates of LevelRates.csv (`build/tools play --write`)."""
import os

from check import note

DRAWN = os.path.join(os.path.dirname(os.path.realpath(__file__)), '..', '..', 'levels', 'drawn')

THUMB = 7.5                                                            # mm on a phone 68 mm wide: the median good in front
LABELS = {'2': (32, 62, 70), '1': (50, 80, 84), '': (78, 100, 85)}      # by levelHard: average player from, to; careful player from
WEAK = 88                                                              # careless players who win a present or one of the first levels
SECONDS = 3.2                                                          # of a race, for each good
HOPELESS, NOISE = 25, 10                                              # % of lost games that are lost at half-time; one level has only 40 of them
MECHANICS = 'boxes ice bombs locks links curtains trayLocks targets time above'.split()


def is_drawn(level):
    return os.path.exists(os.path.join(DRAWN, level + '.txt'))


def news(tables):
    """The first level of everything that a player can meet: texts for what he notices and remembers, tuples for the rest."""
    first, road = {}, sorted((r for r in tables['LevelRecipes'].rows if int(r['id']) <= 1000), key=lambda r: int(r['id']))
    names = {int(r['id']): r['modeName'] for r in tables['GoodModelInfo'].rows}

    def meet(what, level):
        first.setdefault(what, level)
    for r in road:
        level, there = int(r['id']), [m for m in MECHANICS if r[m]]
        for a in there:
            meet(a, level)
            for b in there:
                for c in there:
                    if a < b <= c:
                        meet((a, b, c), level)
        meet(('cupboard', r['board'], r['rows'], r['perRow'], r['lengths'], r['columns'], r['layers'] > '2'), level)
        if is_drawn(r['id']):
            meet(('drawing', level), level)
    for r in tables['LevelInfo'].rows:
        if int(r['id']) <= 1000:
            meet(r['BgMode'] or 'Room', int(r['id']))
            if r['shelfMode']:
                meet(r['shelfMode'], int(r['id']))
    for u in tables['UnlockModesInfo'].rows:
        for model in tables['UnlockModesInfo'].ints(u, 'unlockModes'):
            meet(names[model], int(u['id']) + 1)
    return first


def check(tables):
    findings = []

    def bad(table, row, column, text):
        findings.append((table, row and row['id'], column, text))
    rates, levels, recipes = tables['LevelRates'].by_id, tables['LevelInfo'].by_id, tables['LevelRecipes'].by_id
    config = {r['FieldName']: int(float(r['LevelNum'])) for r in tables['GameConfigInfo'].rows}
    last, start = config['LevelLoopThreshold'], config['LevelLoopStartLevel']
    if last < 600 or last - start < 300:
        bad('GameConfigInfo', None, 'LevelLoopThreshold', 'the road has 600 levels, and a map returns after 300 at the earliest')
    road = [str(n) for n in range(1, last + 1)]
    if missing := [n for n in road if n not in rates]:
        bad('LevelRates', None, None, f'{len(missing)} levels were never played, the first is {missing[0]}')
        return findings

    lost = hopeless = 0
    hard = None                                                        # the last level marked so
    for n in road:
        r, rate, level = recipes[n], {c: float(v) for c, v in rates[n].items()}, levels[n]
        least, most, careful = LABELS[level['levelHard'] if level['levelHard'] != '0' else '']
        if not least <= rate['average'] <= most or rate['careful'] < careful:
            bad('LevelRates', rates[n], 'average', f"level {n} is marked {level['levelHard']}, but won by {rate['average']:.0f} % of the average and "
                f"{rate['careful']:.0f} % of the careful players; expected {least} to {most} and {careful}")
        if level['levelHard'] == '1':
            hard = rates[n]
        if level['levelHard'] == '2' and hard and rate['average'] >= float(hard['average']):
            bad('LevelRates', rates[n], 'average', f"super hard, but won more often than level {hard['id']}, which is only hard")
        if (r['role'] == 'reward' or int(n) <= 10) and rate['careless'] < WEAK:
            bad('LevelRates', rates[n], 'careless', f"only {rate['careless']:.0f} % of the careless players win")
        if r['role'] == 'race' and int(r['time']) < SECONDS * sum(int(n) for n in r['counts'].split('|')):
            bad('LevelRecipes', r, 'time', f'a race gives at least {SECONDS} seconds a good, or people who tap slowly always lose it')
        if rate['width'] < THUMB:
            bad('LevelRates', rates[n], 'width', f"the median good is {rate['width']} mm wide, too small for a thumb")
        lost += 100 - rate['average']
        hopeless += (100 - rate['average']) * rate['hopeless'] / 100
        if rate['average'] < 90 and rate['hopeless'] > HOPELESS + NOISE:
            bad('LevelRates', rates[n], 'hopeless', f"{rate['hopeless']:.0f} % of the lost games are lost at half-time")
    if hopeless > lost * HOPELESS / 100:
        bad('LevelRates', None, 'hopeless', f'{100 * hopeless / lost:.0f} % of all lost games are lost at half-time')

    def cupboard(n):
        return n if is_drawn(n) else [recipes[n][c] for c in ('board', 'rows', 'above', 'perRow', 'lengths', 'gap', 'columns')]
    for a, b in zip(road[9:], road[10:]):
        if cupboard(a) == cupboard(b):
            bad('LevelRecipes', recipes[b], None, 'has the same cupboard as the level before it')
        if recipes[a]['hard'] and recipes[b]['hard']:
            bad('LevelRecipes', recipes[b], 'hard', 'follows another peak; a player needs a rest between them')
    first = news(tables)
    for wave in range(0, last, 10):
        if sum(recipes[n]['rows'] == '6' for n in road[wave:wave + 10]) > 1:
            bad('LevelRecipes', recipes[road[wave]], 'rows', 'six rows are for one level in ten')
        new = [what for what, level in first.items() if isinstance(what, str) and wave < level <= wave + 10]
        if not new:
            bad('LevelRecipes', recipes[road[wave]], None, 'no new good, room, shelf or mechanic in ten levels')
        note(f"  {wave + 1:3}-{wave + 10:3} new: {', '.join(new)}")

    note('road: first tries won by careless, average and careful players, seconds, width of the median good, new things')
    for part in range(0, last, 50):
        mean = lambda column: sum(float(rates[n][column]) for n in road[part:part + 50]) / 50
        new = sum(part < level <= part + 50 for level in first.values())
        note(f"  {part + 1:3}-{part + 50:3} {mean('careless'):4.0f} {mean('average'):4.0f} {mean('careful'):4.0f} {mean('seconds'):5.0f} "
             f"{mean('width'):5.1f} {new:4}")
    return findings
