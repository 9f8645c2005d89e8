"""Recipes that can be drawn and won, level tables that match them, and goods that are known when a level wants them."""
import datetime, os
from check import note

LEVELS = os.path.join(os.path.dirname(os.path.realpath(__file__)), '..', '..', 'levels')
SIZES = (3, 4, 5, 6)                                                  # widths of goods, in the order of `counts` and `kinds`
# first level of a mechanic in GameConfigInfo: column of the recipe
GUIDES = {'BoxGuideLevel': 'boxes', 'ConveyorLevel': 'targets', 'LinkBlockLevel': 'links', 'IceBlockLevel': 'ice', 'LockBoardGuideLevel': 'locks'}
SHOWN = (2, 3, 6, 8)                                                  # places of the windows that show new goods
FULL = .98                                                            # of a board's width; the packer needs some play


def check(tables):
    findings = []

    def bad(table, row, column, text):
        findings.append((table, row and row['id'], column, text))
    recipes, models, unlocks = tables['LevelRecipes'], tables['GoodModelInfo'], tables['UnlockModesInfo']
    width = {int(r['id']): int(r['modeWidth']) for r in models.rows}
    series = {int(r['id']): int(r['modeSeries']) for r in models.rows}
    config = {r['FieldName']: int(float(r['LevelNum'])) for r in tables['GameConfigInfo'].rows}

    def known(level):
        return [m for u in unlocks.rows if int(u['id']) < level for m in unlocks.ints(u, 'unlockModes')]

    # goods
    if '0' not in unlocks.by_id:
        bad('UnlockModesInfo', None, 'id', 'row 0 with the starter models is missing')
    for u in unlocks.rows:
        for m in unlocks.ints(u, 'unlockModes'):
            if m not in width:
                bad('UnlockModesInfo', u, 'unlockModes', f'model {m} does not exist')
        if u['id'] != '0' and unlocks.ints(u, 'unlockModes') and len(unlocks.ints(u, 'unlockModes')) not in SHOWN:
            bad('UnlockModesInfo', u, 'unlockModes', f'the window shows {SHOWN} new goods')
    listed = [m for r in tables['ModelCollectionInfo'].rows for m in tables['ModelCollectionInfo'].ints(r, 'modeSeries')]
    if sorted(listed) != sorted(width) or sorted(known(10 ** 6)) != sorted(width):
        findings.append('every model must stand in one series and be unlocked once')

    # recipes
    for r in recipes.rows:
        number = lambda c: recipes.int(r, c)
        counts, kinds, level = recipes.ints(r, 'counts'), recipes.ints(r, 'kinds'), number('id')
        if any(c % 3 for c in counts) or number('boxGoods') % 3 or sum(counts) != number('goods'):
            bad('LevelRecipes', r, 'counts', 'threes that add up to `goods` are needed, or the level cannot be won')
        have = known(level if level <= 1000 else 10 ** 6)
        for size, count, kind in zip(SIZES, counts, kinds):
            if kind * 3 > count or bool(kind) != bool(count):
                bad('LevelRecipes', r, 'kinds', f'{kind} kinds of width {size} with {count} goods')
            if level <= 1000 and kind > sum(width[m] == size for m in have):
                bad('LevelRecipes', r, 'kinds', f'{kind} kinds of width {size}, the player knows {sum(width[m] == size for m in have)}')
        side_by_side, columns, gap = recipes.ints(r, 'perRow'), number('columns'), number('gap') or 1
        lengths = recipes.ints(r, 'lengths') or [columns]
        rows = [(side_by_side[row % len(side_by_side)], lengths[row % len(lengths)]) for row in range(number('rows') + number('above'))]
        room = (sum(n * ((length - (n - 1) * gap) // n) for n, length in rows) - 8 * number('boxes')) * number('layers')
        needs = sum(s * c for s, c in zip(SIZES, counts)) - 4 * number('boxGoods')
        if needs > FULL * room and not os.path.exists(os.path.join(LEVELS, 'drawn', r['id'] + '.txt')):
            bad('LevelRecipes', r, 'counts', f'the goods need {needs} columns, the boards have {room}')
        if not 35 <= number('passRate') <= 100:
            bad('LevelRecipes', r, 'passRate', 'an average player should win between 35 and 100 of 100 first tries')
    for name, column in GUIDES.items():
        first = min((int(r['id']) for r in recipes.rows if r[column]), default=0)
        if first != config[name]:
            bad('GameConfigInfo', None, name, f'the guide runs on level {config[name]}, the first level with {column} is {first}')

    # level tables
    levels = tables['LevelInfo']
    for n in range(1, config['LevelLoopThreshold'] + 1):
        if str(n) not in levels.by_id:
            bad('LevelInfo', None, 'id', f'level {n} is missing')
    for u in unlocks.rows:
        level = levels.by_id.get(str(int(u['id']) + 1))
        if u['id'] != '0' and level and (absent := set(unlocks.ints(u, 'unlockModes')) - set(levels.ints(level, 'specialMode'))):
            bad('LevelInfo', level, 'specialMode', f'the new goods {sorted(absent)} are announced and do not appear; the recipe has too few kinds of their width')
    for name in ('LevelInfo', 'DailyLevelInfo', 'DungeonLevelInfo', 'InstanceLevel'):
        t = tables[name]
        for r in t.rows:
            recipe = recipes.by_id.get(r['mapDataIndex'])
            if not recipe:
                bad(name, r, 'mapDataIndex', f'no recipe {r["mapDataIndex"]}')
                continue
            if not r['shelfMaterial']:
                bad(name, r, 'shelfMaterial', 'empty: the level would not load')
            pool = [m for m in (known(int(r['id']) % 1000) if name == 'LevelInfo' else width) if series[m] in t.ints(r, 'modeSeries')]
            special = t.ints(r, 'specialMode')
            for size, kind in zip(SIZES, recipes.ints(recipe, 'kinds')):
                if kind > sum(width[m] == size for m in pool):
                    bad(name, r, 'modeSeries', f'too few goods of width {size} for {kind} kinds')
                if sum(width.get(m) == size for m in special) > kind:
                    bad(name, r, 'specialMode', f'more models of width {size} than kinds')
            if not set(special) <= set(pool):
                bad(name, r, 'specialMode', 'a model that the player does not know yet')
            if name == 'LevelInfo' and len(t.ints(r, 'targetEliminate')) != recipes.int(recipe, 'targets'):
                bad(name, r, 'targetEliminate', 'one number for each good to collect')
    for r in levels.rows:
        if r['refLevelInfoId'] not in ('', '0') and r['refLevelInfoId'] not in levels.by_id:
            bad('LevelInfo', r, 'refLevelInfoId', 'row is missing')
        if (r['disposableLevelrewardID'] or '0') not in tables['RewardSetInfo'].by_id:
            bad('LevelInfo', r, 'disposableLevelrewardID', 'reward set is missing')

    # a daily level for each date of an even and of an odd year
    dates = [datetime.datetime.strptime(r['Day'], '%d/%m/%Y').date() for r in tables['DailyLevelInfo'].rows]
    for parity, year in ((0, 2024), (1, 2025)):
        have = {(d.month, d.day) for d in dates if d.year % 2 == parity}
        days = [datetime.date(year, 1, 1) + datetime.timedelta(n) for n in range(366 if not parity else 365)]
        lost = [d for d in days if (d.month, d.day) not in have]
        if lost:
            bad('DailyLevelInfo', None, 'Day', f'no level on {len(lost)} days, the first {lost[0]}')
    if datetime.date.today() >= datetime.date(dates[0].year + 1, 11, 1):
        print(f'DailyLevelInfo: from {dates[0].year + 2} on, its drawn levels miss the Sundays. Add 2 to DAILY_YEAR in generate/levels.py and run it')

    note(f'levels: {len(width)} goods, {len(known(11))} known at level 11, {len(known(61))} at 61')
    return findings
