#!/usr/bin/env python3
"""Plans the main road and writes its recipes, which `build/tools tune` then makes as hard as they should be:

  road.py 61-600       writes these levels anew, and keeps all others
  road.py 1101-1156    the same for maps of the daily challenge
  road.py 61-600 -n    only prints them

A wave has ten levels. Its rhythm says what each is for, its news what the player meets there for the first time. Recipes are plain rows that
may be changed by hand afterwards; run this only for levels whose rows nobody has touched."""
import math, os, random, re, sys

import sheets

LEVELS = os.path.join(os.path.dirname(sheets.TABLES), 'levels')
LAST = 600
DRAWN = 7                                           # the level of each wave that has a drawn layout, in LevelRecipes.drawn.csv
COLUMNS = ('id wave role board rows above perRow lengths gap columns layers goods counts kinds difficulty boxes boxGoods ice bombs bombCount locks links '
           'curtains trayLocks targets gold hard time passRate note').split()

# n new, p practise, r rest, c race against the clock, h hard, s super hard, g present. The peaks move, and later waves have three.
RHYTHMS = ['npprhcppsg', 'nphrppspcg', 'nprphcpsrg', 'nphpcrhpsg', 'npcphrpspg', 'nphrpcsprg']
STEEP = ['nphrphcpsg', 'nphcprhpsg', 'nprhpcsphg', 'nhprhcpspg', 'npchprsphg', 'nphprhpscg']
ROLES = dict(n='teach', p='practise', r='breather', c='race', h='test', s='test', g='reward')

# What a cupboard looks like: board, rows, rows above the screen, boards in each row, columns, layers, how many goods it holds, the free columns
# between boards, and the columns that the boards of each row take if that is not all.
CUPBOARDS = {
    'wide': ('shelf', 5, 0, '1', 29, 2, 54), 'halves': ('shelf', 5, 0, '2', 29, 2, 51, 3), 'crossed': ('shelf', 5, 0, '2|1', 29, 2, 51, 4),
    'bricks': ('shelf', 5, 0, '1|3', 29, 2, 48, 2), 'thirds': ('shelf', 5, 0, '3', 29, 2, 45, 2), 'waist': ('shelf', 5, 0, '1', 29, 2, 45, 0, '29|21|15|21|29'),
    'pyramid': ('shelf', 5, 0, '1', 29, 2, 42, 0, '29|25|21|17|13'), 'diamond': ('shelf', 5, 0, '1', 29, 2, 42, 0, '15|23|29|23|15'),
    'bridge': ('shelf', 5, 0, '2|2|1', 29, 2, 48, 7), 'large': ('shelf', 4, 0, '1', 24, 3, 48), 'largeHalves': ('shelf', 4, 0, '1|2', 24, 3, 45, 4),
    'largeFunnel': ('shelf', 4, 0, '1', 24, 3, 42, 0, '12|16|20|24'), 'largePyramid': ('shelf', 4, 0, '1', 24, 2, 36, 0, '24|20|16|12'), 'largeFlat': ('shelf', 4, 0, '1', 24, 2, 42),
    'deepLarge': ('shelf', 4, 0, '1', 24, 4, 60), 'deep': ('shelf', 5, 0, '1', 29, 4, 72), 'deepHalves': ('shelf', 5, 0, '2|1', 29, 4, 66, 3),
    'deepCrossed': ('shelf', 4, 0, '2|1', 24, 4, 57, 2), 'deepBricks': ('shelf', 5, 0, '1|2|2', 29, 3, 63, 3),
    'deepWaist': ('shelf', 5, 0, '1', 29, 4, 60, 0, '29|23|17|23|29'), 'deepPyramid': ('shelf', 5, 0, '1', 29, 4, 57, 0, '29|26|23|20|17'),
    'deepHall': ('shelf', 6, 0, '1|2', 36, 3, 75, 3),
    'falling': ('drop', 5, 0, '3', 29, 2, 42), 'fallingBricks': ('drop', 5, 0, '2|3', 29, 2, 45), 'fallingLarge': ('drop', 4, 0, '2', 24, 2, 36),
    'fallingWide': ('drop', 5, 0, '2', 29, 2, 45), 'tower': ('drop', 5, 2, '3|2', 29, 2, 51), 'highTower': ('drop', 5, 4, '2|3', 29, 2, 60),
    'fallingDeep': ('drop', 4, 0, '2', 24, 3, 45),
    'fallingPyramid': ('drop', 5, 0, '3|3|2|2|1', 29, 2, 42, 0, '29|25|21|17|13'), 'fallingWaist': ('drop', 5, 0, '3|2|1|2|3', 29, 2, 42, 0, '29|21|13|21|29'),
    'twoTowers': ('drop', 5, 0, '2', 29, 2, 42, 9), 'mushroom': ('drop', 5, 0, '1|1|2|2|1', 29, 2, 39, 0, '11|11|29|27|17'),
    'fallingCastle': ('drop', 5, 0, '2|2|2|3|3', 29, 2, 42, 4), 'smallPyramid': ('drop', 4, 0, '2|2|2|1', 24, 2, 30, 0, '24|24|19|11'),
    'belt': ('belt', 4, 0, '1', 29, 2, 51), 'beltHalves': ('belt', 4, 0, '2|1', 29, 2, 48, 3), 'beltLarge': ('belt', 3, 0, '1', 24, 3, 42),
    'beltFunnel': ('belt', 4, 0, '1', 29, 2, 45, 0, '17|21|25|29')}
CHOICE = {'p': ['crossed', 'fallingBricks', 'large', 'waist', 'tower', 'bridge', 'bricks', 'fallingWide', 'pyramid', 'halves', 'highTower', 'largeHalves',
                'thirds', 'diamond', 'fallingDeep', 'largeFunnel'],
          'r': ['belt', 'fallingPyramid', 'beltHalves', 'twoTowers', 'beltLarge', 'smallPyramid', 'beltFunnel', 'mushroom'],
          'c': ['wide', 'pyramid', 'large', 'crossed', 'thirds', 'largeHalves', 'waist'],
          'h': ['deepLarge', 'deepBricks', 'deepWaist', 'deepCrossed', 'deep', 'deepHalves', 'deepPyramid'],
          's': ['deep', 'deepCrossed', 'deepHalves', 'deepLarge', 'deepHall', 'deepWaist'],
          'g': ['wide', 'smallPyramid', 'largePyramid', 'halves', 'fallingWaist', 'largeFlat', 'diamond', 'fallingCastle', 'bridge']}
STANDING, FALLING = ['wide', 'crossed', 'bridge', 'halves', 'waist'], ['fallingBricks', 'fallingWide', 'falling']

# How much of each thing a level gets when it is new, when it is known, and on a peak.
AMOUNT = dict(boxes=(1, 2, 2), ice=(3, 5, 5), bombs=(1, 2, 3), trayLocks=(1, 2, 2), links=(1, 2, 2), locks=(1, 2, 2), curtains=(1, 2, 3))
ON = dict(shelf=('boxes', 'ice', 'bombs', 'trayLocks'), drop=('links', 'locks', 'curtains', 'ice', 'bombs', 'trayLocks'), belt=('boxes', 'ice'))
# What the first level of waves 7, 8, ... is about: things alone, then two that have not met, then three.
NEWS = [s.split() for s in '''trayLocks, curtains, bombs, boxes trayLocks, links curtains, ice bombs, locks curtains, ice trayLocks, links locks, boxes bombs,
curtains ice, bombs trayLocks, links trayLocks, locks ice, curtains bombs, tower curtains, locks trayLocks, links bombs, tower ice, curtains trayLocks,
locks bombs, tower bombs, tower trayLocks, belt boxes ice, boxes ice bombs, links curtains ice, tower links curtains, boxes ice trayLocks,
locks curtains ice, tower locks ice, boxes bombs trayLocks, links locks curtains, tower curtains ice, ice bombs trayLocks, links ice bombs,
tower links ice, locks curtains trayLocks, boxes ice bombs trayLocks, links curtains trayLocks, tower locks curtains, curtains ice bombs,
locks ice trayLocks, tower links bombs, links locks ice, tower ice trayLocks, curtains ice trayLocks, links curtains bombs, tower curtains bombs,
locks ice bombs, links ice trayLocks, tower locks trayLocks, links locks curtains ice, tower ice bombs, locks curtains ice bombs'''.replace('\n', ' ').split(',')]
KNOWN = [('ice', 41), ('links', 31), ('locks', 51), ('trayLocks', 61), ('curtains', 71), ('bombs', 81), ('boxes', 10)]

SHARES = {24: (.33, .37, .2, .1), 29: (.33, .37, .2, .1), 36: (.06, .24, .42, .28)}   # of widths 3 to 6: the median good fits a thumb


def split(goods, columns):
    """Counts of each width, in threes."""
    triples, shares = goods // 3, SHARES[columns]
    counts = [int(triples * s) for s in shares]
    for i in sorted(range(4), key=lambda i: counts[i] - triples * shares[i])[:triples - sum(counts)]:
        counts[i] += 1
    return [3 * c for c in counts]


def shape(name):
    cupboard = CUPBOARDS[name]
    return *cupboard, *(0, '')[len(cupboard) - 7:]


def fitting(goods, name, boxes=0):
    """The number of goods that the boards surely have room for."""
    board, rows, above, per_row, columns, layers, _, gap, lengths = shape(name)
    side_by_side, lengths = [int(n) for n in per_row.split('|')], [int(n) for n in (lengths or str(columns)).split('|')]
    boards = [(n, (length - (n - 1) * max(1, gap)) // n) for row in range(rows + above)
              for n, length in [(side_by_side[row % len(side_by_side)], lengths[row % len(lengths)])]]
    room = (sum(n * (each - each % 3 if each < 10 else each) for n, each in boards) - 8 * boxes) * layers
    width = sum(w * share for w, share in zip((3, 4, 5, 6), SHARES[columns]))
    return min(goods, int(.84 * room / width) // 3 * 3)


def rhythm(wave):
    return (RHYTHMS if wave < 20 else STEEP)[wave * 5 % 6]


def aim(kind, wave):
    """First tries won by an average player, on a present by a careless one. Peaks grow."""
    far = min(1, wave / 50)
    return round({'n': 94, 'p': 90 - 4 * far, 'r': 97, 'c': 88 - 4 * far, 'h': 72 - 12 * far, 's': 50 - 12 * far, 'g': 96}[kind])


def draw_level(level, used):
    wave, at = (level + 9) // 10, (level - 1) % 10
    kind, draw = rhythm(wave)[at], random.Random(level)
    news = NEWS[wave - 7]
    things = [t for t in news if t not in ('tower', 'belt')]
    standing = all(t in ON['shelf'] for t in things) and not {'tower', 'belt'} & set(news)
    if kind == 'n':
        options = ['tower', 'highTower'] if 'tower' in news else ['belt'] if 'belt' in news else STANDING if standing else FALLING
    else:
        options = CHOICE[kind]
    if at == DRAWN - 1:
        options = [o for o in options if CUPBOARDS[o][0] == 'shelf'] or STANDING
    turns = used.setdefault(kind, [])                # the one that was longest away, and is no neighbour's
    options = sorted(options, key=lambda o: (o in used['last'][-3:], turns.index(o) if o in turns else -1))
    if kind == 'p' and at < 3:                       # the news are practised before anything else
        options = sorted(options, key=lambda o: (o in used['last'][-1:], not all(t in ON[CUPBOARDS[o][0]] for t in things)))
    name = options[0]
    if name in turns:
        turns.remove(name)
    turns.append(name)
    used['last'].append(name)
    board, rows, above, per_row, columns, layers, goods, gap, lengths = shape(name)

    can = [t for t, since in KNOWN if since < level and t in ON[board]]
    if kind in 'ng':
        wanted = things if kind == 'n' else []
    elif kind == 'r':
        wanted = draw.sample(can, min(len(can), draw.randint(0, 1)))
    elif kind == 'c':
        wanted = []
    elif kind == 'p' and at < 3 and all(t in can for t in things):
        wanted = things
    else:
        wanted = draw.sample(can, min(len(can), draw.choice([0, 1, 1, 2] if kind == 'p' else [0, 1, 1])))
    if layers > 2:
        wanted = [t for t in wanted if t != 'trayLocks']   # their kinds lie anywhere, also at the very back
    if 'boxes' in wanted and kind != 'n' and (columns == 24 or lengths or per_row == '3'):
        wanted.remove('boxes')                             # they would take too many of the goods in front
    size = 0 if kind == 'n' else 2 if kind in 'hs' else 1
    amount = {t: AMOUNT[t][size] for t in wanted}
    if 'ice' in amount and size:                           # it grows along the road
        amount['ice'] = 5 if level <= 200 else 8 if level <= 400 else 12
    goods = fitting(goods + 3 * draw.randint(-1, 1), name, amount.get('boxes', 0))
    recipe = dict(id=level, wave=wave, role=ROLES[kind], board=board, rows=rows, above=above or '', perRow=per_row, lengths=lengths, gap=gap or '', columns=columns, layers=layers,
                  gold=6, hard={'h': 1, 's': 2}.get(kind, ''), passRate=95 if kind == 'p' and board == 'drop' else aim(kind, wave), difficulty='' if board == 'belt' or 'trayLocks' in wanted else 18)
    if board == 'belt':
        recipe['targets'] = 3 + (wave + at) % 3
    if 'boxes' in amount:
        recipe['boxGoods'] = 3 * amount['boxes'] * (1 if kind not in 'hs' else draw.randint(1, 2))
    if 'bombs' in amount:
        recipe['bombCount'] = (20, 10, 8)[size]
    for t, n in amount.items():
        recipe[t] = '|'.join(['2' if size == 0 else '3'] * n) if t == 'locks' else n
    counts = split(goods, columns)
    recipe.update(goods=sum(counts), counts='|'.join(map(str, counts)), kinds='|'.join(str(-(-c // (6 if board == 'belt' else 4))) for c in counts))
    if kind == 'c':
        recipe['time'] = math.ceil(3.2 * sum(counts) / 5) * 5       # three seconds a tap, for people who are slow
    if kind == 'n':
        recipe['note'] = 'new: ' + ' and '.join(news)
    return recipe


# The daily challenge: a cupboard for each weekday, Monday first, in eight variants. Nothing that a player of level 13 has not met.
WEEK = ['large', 'crossed', 'falling', 'bricks', 'wide', 'fallingLarge', 'largeHalves']


def draw_daily(number):
    day, week = (number - 1101) % 7, (number - 1101) // 7
    board, rows, above, per_row, columns, layers, goods, gap, lengths = shape(WEEK[day])
    boxes = 1 + week % 2 if WEEK[day] == 'wide' else 0
    counts = split(fitting(goods + 3 * (week % 3 - 1), WEEK[day], boxes), columns)
    return dict(id=number, wave='daily', role='practise', board=board, rows=rows, above=above or '', perRow=per_row, lengths=lengths, gap=gap or '', columns=columns, layers=layers,
                goods=sum(counts), counts='|'.join(map(str, counts)), kinds='|'.join(str(max(1, -(-c // 4)) if c else 0) for c in counts),
                boxes=boxes or '', boxGoods=3 * boxes or '', passRate=(90, 88, 92, 86, 90, 94, 84)[day])


def main():
    wanted = [range(int(a), int(b or a) + 1) for a, b in re.findall(r'(\d+)-?(\d*)', ' '.join(a for a in sys.argv[1:] if a[0] != '-'))]
    if not wanted:
        sys.exit(__doc__)
    used, plan = dict(last=[]), {}
    for level in range(61, LAST + 1):
        recipe = draw_level(level, used)
        if any(level in part for part in wanted):
            plan[level] = recipe
    plan.update((number, draw_daily(number)) for number in range(1101, 1157) if any(number in part for part in wanted))
    for part, mine in (('', lambda level: level > LAST or level % 10 != DRAWN), ('.drawn', lambda level: level <= LAST and level % 10 == DRAWN)):
        path, rows = os.path.join(LEVELS, 'LevelRecipes' + part), {}
        if os.path.exists(path + '.csv'):
            rows = {int(r['id']): r for r in sheets.rows(path + '.csv')}
        rows.update({level: recipe for level, recipe in plan.items() if mine(level)})
        if '-n' not in sys.argv:
            sheets.write(path, COLUMNS, [[rows[level].get(column, '') for column in COLUMNS] for level in sorted(rows) if mine(level)])
    if '-n' in sys.argv:
        for r in plan.values():
            print(' '.join(f'{k}={v}' for k, v in r.items() if v != '' and k not in ('id', 'wave', 'kinds', 'counts')))


if __name__ == '__main__':
    main()
