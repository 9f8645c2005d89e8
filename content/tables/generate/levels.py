#!/usr/bin/env python3
"""Writes LevelInfo, DailyLevelInfo, DungeonLevelInfo and InstanceLevel from the level recipes, and says which levels have changed.
Run it after a change of the recipes, and after goods.py (new goods are shown in the level that follows their unlocking).

A level keeps the goods that its row names, as long as they fit its recipe; so new goods do not change finished levels. To have them chosen
anew, empty the cell specialMode."""
import datetime, glob, json, os, random, re, sys
from collections import Counter

import sheets
from goods import ORDER
from sheets import TABLES

LEVELS = os.path.join(os.path.dirname(TABLES), 'levels')
# Rooms are the variants of content/goods/rooms.json. A main level plays inside the place that the home screen shows (backgrounds 1 to 17). The
# later places last longer, so every ten levels lead to a neighbour or back to an older place.
HOME_ROOMS = ['', 'Market', 'Greenhouse', 'Harbour', 'Bakery', 'ToyAttic', 'Farm', 'LanternAlley', 'SnowKiosk', 'TeaTerrace', 'Pier', 'Fair',
              'TreeHouse', 'RecordShop', 'NoodleBar', 'Castle', 'MoonBase']
NEIGHBOURS = {13: ['Temple', 'Greenhouse', 'TreeHouse', 'Farm'], 14: ['ConcertHall', 'LanternAlley', 'RecordShop', 'Fair'],
              15: ['BlossomGarden', 'Harbour', 'KoiPond', 'TeaTerrace', 'NoodleBar'],
              16: ['EnchantedForest', 'SnowKiosk', 'DragonCave', 'Castle', 'ToyAttic', 'Market'], 17: ['SpaceStation', 'Pier', 'Observatory', 'Bakery', 'MoonBase']}
OWN_ROOMS = {100: 'Jubilee', **dict.fromkeys(range(111, 121), 'SweetShop'), **dict.fromkeys(range(591, 601), 'GoldenHall')}
# Goods that belong to drawn cupboards
SUITING = {'garden': (7, 17, 47, 147, 167, 187, 327, 377), 'toys': (27, 37, 417, 477, 517), 'home': (57, 227, 307),
           'party': (77, 107, 197, 237, 597), 'bakery': (87, 117, 357, 547), 'pantry': (267, 427, 487), 'winter': (387, 447), 'music': (247,),
           'seaside': (97, 217, 287, 297, 337, 527, 577), 'jungle': (157, 177, 317, 347, 437), 'fairytale': (457, 467, 497, 507),
           'space': (557, 567, 587)}
DAILY_ROOMS = ['Bakery', 'Greenhouse', 'Harbour', 'Market', 'ToyAttic', 'Pier', 'Fair']                       # Monday first
# Daily levels repeat every two years. They have the weekdays of this even year and the next one, because drawn levels are for Sundays; from
# November of the second year on, check.py asks for the next even year.
DAILY_YEAR = 2026
# One-time reward sets of the first win. After the big ones of the first 120 levels, a small one every ten levels and a big one every hundred.
# From level 100 on they hold no hint, shuffle or extra slot: see "Help comes with the days" in content/tables/economy.md.
GIFTS = {level: 126 if level == 120 or level % 100 == 0 else 110 + level // 10 if level < 120 else 125 if level // 10 % 2 else 123
         for level in range(20, 601, 10)}
ROAD = range(1, 1001)                                                         # maps of the main road; level n plays map n
GIFT_ROW = 1000                                                               # LevelInfo row 1000 + level carries the gift
# Dungeons and the ways of the instance maps, a friendly and a hard one each: the room, the series that suit it, and the maps of the twelve
# levels. They are cupboards of the main road and of Sundays, each in one journey only, and a drawn one stands at every third level, where the
# dungeons have their chests. A hard level is won less often than the friendly one with the same number, because it pays more.
DUNGEONS = [('Cellar', 'home pantry toys', '351 38 57 193 323 177 79 364 467 81 424 407'),
            ('Mossy', 'garden seaside pantry', '21 32 427 315 192 17 478 435 147 309 258 347'),
            ('Barn', 'garden bakery pantry', '540 183 47 525 22 327 335 298 87 332 455 167'),
            ('Crypt', 'fairytale party toys', '451 338 157 531 352 367 28 381 507 358 56 497'),
            ('Workshop', 'winter party home', '235 556 477 345 94 547 429 552 387 111 495 67')]
INSTANCES = [('Farm', 'garden pantry home', '191 200 7 528 294 37 84 209 357 404 318 597'),
             ('Fair', 'party toys bakery', '266 154 117 535 393 237 103 112 227 175 374 587'),
             ('Market', 'bakery pantry garden', '166 240 417 105 550 137 493 24 27 458 92 267'),
             ('ConcertHall', 'music party home', '169 244 247 96 178 207 498 135 307 83 426 197'),
             ('BlossomGarden', 'garden party seaside', '231 273 1135 198 346 1156 255 145 1128 553 15 1107'),
             ('Pier', 'seaside jungle bakery', '55 452 97 446 402 297 29 572 527 45 303 287')]


def read(name, folder=TABLES):
    rows = []
    for path in sorted(glob.glob(os.path.join(folder, name + '.csv')) + glob.glob(os.path.join(folder, name + '.*.csv'))):
        rows += sheets.rows(path)
    return rows


def ints(text):
    return [int(x) for x in (text or '').split('|') if x]


def write(name, columns, rows):
    """`modeSeries` names all series there are, so it does not count as a change of a level."""
    before = {r['id']: r for r in read(name)}
    rows = [{c: '|'.join(map(str, r[c])) if isinstance(r.get(c), list) else str(r.get(c, '')) for c in columns} for r in rows]
    sheets.write(name, columns, [r.values() for r in rows])
    changed = [r['id'] for r in rows if any(r[c] != before.get(r['id'], {}).get(c) for c in columns if c != 'modeSeries')]
    print(f"{name}: {len(rows)} rows, {len(changed)} changed{': ' if changed else ''}{' '.join(changed[:100])}{' ...' if len(changed) > 100 else ''}")


MODELS = read('GoodModelInfo')
WIDTH = {int(m['id']): int(m['modeWidth']) for m in MODELS}
NAME = {int(m['id']): m['modeName'] for m in MODELS}
PLAIN = 'olive_oil honey cheese flour eggs coffee toast croissant chocolate_cake bread candle lamp lantern gingerbread_house'.split()
GOAL = 6                                                                      # goods to collect of each kind that a belt wants: two triples
RACE_SERIES = {s for r in read('ModeRaceAward') for s in ints(r['TargetGameModesID'])}
SERIES = sorted({int(m['modeSeries']) for m in MODELS})
UNLOCKS = [(int(u['id']), ints(u['unlockModes'])) for u in read('UnlockModesInfo')]


def series_of(model):
    return ORDER[model // 100 - 1][0]


def known(level):
    return [m for passed, models in UNLOCKS if passed < level for m in models]


def opening_level(activity):
    return next(int(a['level']) for a in read('ActivityUnlockInfo') if a['name'] == activity)


def room_of(level):
    place, since = max((int(u['unlockBG']), int(u['id'])) for u in read('UnlockModesInfo') if int(u['id']) < level)
    if place > len(HOME_ROOMS):
        sys.exit(f'HOME_ROOMS in content/tables/generate/levels.py has no room for the home place {place}, which opens after level {since}: add one')
    waves = (level - 1 - since) // 10                   # that the player has been there
    room = NEIGHBOURS[place][(waves - 1) % len(NEIGHBOURS[place])] if waves and place in NEIGHBOURS else HOME_ROOMS[place - 1]
    room = OWN_ROOMS.get(level, room)
    if room not in WALLS:
        sys.exit(f'level {level} plays in "{room}", but content/goods/rooms.json has no such room; it has: {" ".join(WALLS)}')
    return room


def kinds(recipe):
    return {w: k for w, k in zip((3, 4, 5, 6), ints(recipe['kinds'])) if k}


def announced(recipe, level):
    """The new goods that the player was shown before this level, as far as it has room for them."""
    new = dict(UNLOCKS).get(level - 1, [])
    return [m for w, most in kinds(recipe).items() for m in [n for n in new if WIDTH[n] == w][:most]]


def wanted(recipe, level):
    """Models that must appear: new ones and a few bright ones, or on a belt the ones to collect (one a width, then the next width). The game
    deals the last ones first."""
    latest = known(level)[::-1]
    if recipe['targets']:
        # The shelves hold all that is wanted, so nobody waits for the belt before an empty cupboard.
        out, widths = [], [w for w, goods in zip((3, 4, 5, 6), ints(recipe['counts'])) if goods >= GOAL]
        for i in range(int(recipe['targets'])):
            w = widths[i % len(widths)]
            out.append(next(m for m in latest if WIDTH[m] == w and m not in out))
        return out
    new, series = announced(recipe, level), next((s for s, levels in SUITING.items() if level in levels), None)
    # The game deals series by series, which would leave many levels in one hue. Bright goods of any series join them.
    # Once the model race is open there is one of a width at most, so that its series still gets dealt.
    out, draw, races = [], random.Random(level), level >= opening_level('ActivityModeRace')
    for w, most in kinds(recipe).items():
        free = most - sum(WIDTH[m] == w for m in new)
        guests = [m for m in known(level) if WIDTH[m] == w and m not in new]
        if series:                                                            # goods that belong to the drawing
            guests = [m for m in guests if series_of(m) == series]
        else:
            guests = [m for m in guests if NAME[m] not in PLAIN and not (races and m // 100 in RACE_SERIES)]
            free = min(free, 1 if races else max(1, most // 2))
        out += draw.sample(guests, min(free, len(guests)))
    return out + new


def fits(models, recipe, pool, new=(), count=0):
    """Whether a level can keep the goods that its row names, so that new ones do not change finished levels."""
    return (len(models) == count if count else models) and set(new) <= set(models) <= set(pool) \
        and not Counter(WIDTH[m] for m in models) - Counter(kinds(recipe))


def cast(recipe, looks, seed):
    """A level of a journey names one model for each of its kinds: from the first of the looks, and from the next ones what is missing."""
    out, draw = [], random.Random(seed)
    for w, count in kinds(recipe).items():
        for look in looks:
            models = [m for m in WIDTH if WIDTH[m] == w and series_of(m) in look and m not in out]
            chosen = draw.sample(models, min(count, len(models)))
            out, count = out + chosen, count - len(chosen)
    return out


# Shelves that are built in one piece, and the level that introduces them: in waves without new goods or rooms
BUILT = [(10, 'PaintedShelf'), (133, 'BambooShelf'), (155, 'ArchedShelf'), (230, 'NeonShelf'), (314, 'StoneShelf'), (428, 'IcingShelf'), (470, 'StarShelf')]


GOODS = os.path.join(os.path.dirname(TABLES), 'goods')
with open(os.path.join(GOODS, 'board.json'), encoding='utf-8-sig') as board:
    COLOURS = dict(re.findall(r'"ShelfWood(?!Edge)(\w+)", "base": "#(\w+)"', board.read()))
with open(os.path.join(GOODS, 'rooms.json'), encoding='utf-8-sig') as rooms:
    WALLS = {v['id']: v['wall'][1:] for v in json.load(rooms)['variants']}


def drawing_of(number):
    """The first line of a drawing, `# Heart, Red`: the silhouette, the colour of its shelves unless they are the room's, and `round` if the
    figure paints the shape behind them."""
    path = os.path.join(LEVELS, 'drawn', f'{number}.txt')
    if not os.path.exists(path):
        return None
    with open(path, encoding='utf-8-sig') as f:
        name, colour, outline = (f.readline().strip().split(', ') + ['', ''])[:3]
    if colour and colour not in COLOURS:
        sys.exit(f"{path}: the colour in the first line must be one of: {', '.join(COLOURS)}")
    return name, colour, outline


def distance(a, b):
    rgb = lambda text: [int(text[i:i + 2], 16) for i in (0, 2, 4)]
    return sum(abs(x - y) for x, y in zip(rgb(a), rgb(b)))


def colour_of_shape(recipe, room, beside):
    """Later on the road, cupboards with a silhouette are painted, in turn with each colour that differs from the wall and from the drawing
    of the same ten levels: shelves of different lengths, or several beside each other. So is every second one with four full boards.
    None is yellow, because golden goods would hide there. A colour in `beside` leaves its turn to the next one."""
    number = int(recipe['id'])
    if 70 < number <= max(ROAD) and recipe['board'] != 'drop' \
            and (recipe['lengths'] or recipe['perRow'] != '1' or recipe['rows'] == '4' and number // 2 % 2):
        drawn = (drawing_of((number - 1) // 10 * 10 + 7) or ('', ''))[1]
        clear = [c for c in 'Red Pink Orange Green Teal Blue Purple'.split() if distance(COLOURS[c], WALLS[room]) > 130 and c != drawn]
        turn = number % len(clear)
        return next(c for c in clear[turn:] + clear[:turn] if c not in beside)


def falling_look(recipe, room):
    """Later on the road, falling shelves with a silhouette have darker walls than the room."""
    if recipe['board'] != 'drop':
        return ''
    return ('xialuo_dark' if int(recipe['id']) > 100 and (recipe['lengths'] or recipe['gap']) else 'xialuo_full') + room


def shelves(recipe, room, beside):
    """Five full boards, 29 wide, take turns between plain boards, boards with a back, and shelves in one piece, the newest of them most often."""
    number, plain = int(recipe['id']), dict(shelfHeight=0, boardThickness=0)
    drawing = drawing_of(number)
    colour = drawing[1] if drawing else colour_of_shape(recipe, room, beside)
    if colour:                                      # backs as high as a row join to a silhouette
        return dict(plain, boardThickness=0 if drawing and drawing[2] else 8, shelfMaterial='ShelfWood' + colour, shelfLineMaterial='ShelfWoodEdge' + colour)
    if drawing or (recipe['board'], recipe['perRow'], recipe['columns'], recipe['rows']) != ('shelf', '1', '29', '5') or recipe['boxes'] \
            or recipe['lengths'] or number < 10:
        return plain
    known = [name for since, name in BUILT if since <= number]
    is_new = number in dict(BUILT)
    built = dict(plain, shelfMode=known[-1 if number % 2 or is_new else number % len(known)], shelfHeight=1.5)
    return built if is_new else {0: dict(plain, boardThickness=5), 2: built}.get(number % 4, plain if number <= 120 else built)


def common(recipe, room, beside=()):
    belt = 1.3 if int(recipe['id']) > 90 else 1.6   # seconds from one narrow good to the next
    return dict(mapDataIndex=recipe['id'], gameTime=recipe['time'] or 0, levelHard=recipe['hard'] or 0,
                goldGoodNum=recipe['gold'] or 0, conveyorTargetNum=recipe['trayLocks'] or 0,
                conveyorTimeSpace=belt if recipe['targets'] else 0,
                BgMode='Room' + room if room else '', **dict(dict(shelfMaterial='ShelfWood' + room, shelfLineMaterial='ShelfWoodEdge' + room), **shelves(recipe, room, beside)),
                dropShelfName=falling_look(recipe, room), BoxMode='box1' + room if recipe['boxes'] else '',
                targetEliminate=[GOAL] * int(recipe['targets'] or 0), refLevelInfoId=0, modeSeries=SERIES)


def main():
    recipes = {int(r['id']): r for r in sorted(read('LevelRecipes', LEVELS), key=lambda r: int(r['id']))}
    level_columns = ('id mapDataIndex DynamicDifficult levelHard gameTime specialMode targetEliminate unuseMode shelfMaterial shelfLineMaterial BgMode '
                     'goldGoodNum refLevelInfoId disposableLevelrewardID modeSeries conveyorTargetNum conveyorTimeSpace shelfMode boardThickness '
                     'shelfHeight dropShelfName BoxMode').split()
    rows, gifts, before = [], [], {r['id']: ints(r['specialMode']) for r in read('LevelInfo')}
    for level in (n for n in recipes if n in ROAD):
        r, models = recipes[level], before.get(str(level), [])
        stay = fits(models, r, known(level), announced(r, level) if level > 1 else (), int(r['targets'] or 0))
        row = dict(common(r, room_of(level)), id=level, DynamicDifficult=r['difficulty'] or -1,
                   specialMode=models if stay else wanted(r, level), disposableLevelrewardID=0)
        if level in GIFTS:
            gifts.append(dict(row, id=GIFT_ROW + level, disposableLevelrewardID=GIFTS[level]))
            row['refLevelInfoId'] = GIFT_ROW + level
        rows.append(row)
    write('LevelInfo', level_columns, rows + gifts)

    def journey(name, first, room, look, maps):
        before = {r['id']: ints(r['specialMode']) for r in read(name)}
        numbers = [int(n) for n in maps.split()]
        colours = [(drawing_of(n) or ('', ''))[1] for n in numbers]           # two levels in a row never have the same one
        for i, number in enumerate(numbers):
            r, models = recipes[number], before.get(str(first + i), [])
            if not fits(models, r, WIDTH, count=sum(kinds(r).values())):
                models = cast(r, [[s for s, levels in SUITING.items() if number in levels], look.split(), dict(ORDER)], first + i)
            row = dict(common(r, room, colours[max(0, i - 1):i + 2]), id=first + i, gameTime=0, goldGoodNum=0, specialMode=models)
            colours[i] = row['shelfMaterial'].removeprefix('ShelfWood')
            yield row

    columns = ('id mapDataIndex levelHard specialMode targetEliminate unuseMode conveyorTimeSpace conveyorTargetNum gameTime shelfMode '
               'shelfHeight boardThickness shelfMaterial shelfLineMaterial BgMode dropShelfName BoxMode refLevelInfoId goldGoodNum modeSeries').split()
    write('DungeonLevelInfo', columns,
          [row for d, look in enumerate(DUNGEONS) for row in journey('DungeonLevelInfo', d * 12 + 1, *look)])
    write('InstanceLevel', columns,
          [dict(row, levelHard=i % 2) for i, look in enumerate(INSTANCES) for row in journey('InstanceLevel', (i // 2 + 1) * 100 + i % 2 * 50 + 1, *look)])

    # Daily levels: a map for each day of an even and an odd year. The weekday decides the room and the shape of the shelves.
    start = datetime.date(DAILY_YEAR, 1, 1)
    days = [start + datetime.timedelta(n) for n in range((datetime.date(DAILY_YEAR + 2, 1, 1) - start).days)]
    if DAILY_YEAR % 4:
        days.append(datetime.date(DAILY_YEAR + 2, 2, 29))
    monday = start - datetime.timedelta(start.weekday())
    write('DailyLevelInfo', ('id Day mapDataIndex specialMode unuseMode shelfMode shelfHeight boardThickness shelfMaterial shelfLineMaterial BgMode '
                             'gameTime dropShelfName BoxMode modeSeries').split(),
          [dict(common(recipes[1101 + 7 * ((day - monday).days // 7 % 8) + day.weekday()], DAILY_ROOMS[day.weekday()]), id=number,
                Day=day.strftime('%d/%m/%Y')) for number, day in enumerate(days, 1)])


if __name__ == '__main__':
    main()
