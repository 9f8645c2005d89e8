#!/usr/bin/env python3
"""Writes LevelInfo, DailyLevelInfo, DungeonLevelInfo and InstanceLevel from the level recipes.
Run it after a change of the recipes, and after goods.py (new goods are shown in the level that follows their unlocking)."""
import csv, datetime, glob, json, os, random, re, sys

TABLES = os.path.dirname(os.path.dirname(os.path.realpath(__file__)))
LEVELS = os.path.join(os.path.dirname(TABLES), 'levels')
# Rooms are the variants of content/goods/rooms.json. A main level plays inside the place that the home screen shows (backgrounds 1 to 17). The
# later places last longer, so every ten levels lead to a neighbour or back to an older place.
HOME_ROOMS = ['', 'Market', 'Greenhouse', 'Harbour', 'Bakery', 'ToyAttic', 'Farm', 'LanternAlley', 'SnowKiosk', 'TeaTerrace', 'Pier', 'Fair',
              'TreeHouse', 'RecordShop', 'NoodleBar', 'Castle', 'MoonBase']
NEIGHBOURS = {13: ['Temple', 'Greenhouse', 'TreeHouse', 'Farm'], 14: ['ConcertHall', 'LanternAlley', 'RecordShop', 'Fair'],
              15: ['BlossomGarden', 'Harbour', 'KoiPond', 'TeaTerrace', 'NoodleBar'],
              16: ['EnchantedForest', 'SnowKiosk', 'DragonCave', 'Castle', 'ToyAttic', 'Market'], 17: ['SpaceStation', 'Pier', 'Observatory', 'Bakery', 'MoonBase']}
OWN_ROOMS = {100: 'Jubilee', **dict.fromkeys(range(111, 121), 'SweetShop'), **dict.fromkeys(range(591, 601), 'GoldenHall')}
DAILY_ROOMS = ['Bakery', 'Greenhouse', 'Harbour', 'Market', 'ToyAttic', 'Pier', 'Fair']                       # Monday first
DUNGEON_ROOMS = ['Cellar', 'Mossy', 'Barn', 'Crypt', 'Workshop']
INSTANCE_ROOMS = [('Farm', 'Fair'), ('Market', 'LanternAlley'), ('TeaTerrace', 'Cellar')]   # of each map: the friendly way, the hard one
# One-time reward sets of the first win. After the big ones of the first 120 levels, a small one every ten levels and a big one every hundred.
GIFTS = {level: 110 + level // 10 if level <= 120 else 120 if level % 100 == 0 else 123 + level // 10 % 3 for level in range(20, 601, 10)}
ROAD = range(1, 1001)                                                         # maps of the main road; level n plays map n
GIFT_ROW = 1000                                                               # LevelInfo row 1000 + level carries the gift
# dungeon 1 to 5: the series that suit its look come first, others fill up
DUNGEON_LOOKS = [(5, 1, 4), (3, 7, 1), (3, 2, 1), (6, 4, 2), (8, 6, 5)]


def read(name, folder=TABLES):
    rows = []
    for path in sorted(glob.glob(os.path.join(folder, name + '.csv')) + glob.glob(os.path.join(folder, name + '.*.csv'))):
        with open(path, encoding='utf-8', newline='') as f:
            rows += csv.DictReader(f)
    return rows


def ints(text):
    return [int(x) for x in (text or '').split('|') if x]


def write(name, columns, rows):
    with open(os.path.join(TABLES, name + '.csv'), 'w', newline='', encoding='utf-8') as f:
        w = csv.writer(f, lineterminator='\n')
        w.writerow(columns)
        for r in rows:
            cells = [r.get(c, '') for c in columns]
            w.writerow(['|'.join(map(str, c)) if isinstance(c, list) else c for c in cells])


MODELS = read('GoodModelInfo')
WIDTH = {int(m['id']): int(m['modeWidth']) for m in MODELS}
NAME = {int(m['id']): m['modeName'] for m in MODELS}
PLAIN = 'olive_oil honey cheese flour eggs coffee toast croissant chocolate_cake bread candle lamp lantern gingerbread_house'.split()
GOAL = 6                                                                      # goods to collect of each kind that a belt wants: two triples
RACE_SERIES = {s for r in read('ModeRaceAward') for s in ints(r['TargetGameModesID'])}
SERIES = sorted({int(m['modeSeries']) for m in MODELS})
UNLOCKS = [(int(u['id']), ints(u['unlockModes'])) for u in read('UnlockModesInfo')]


def known(level):
    return [m for passed, models in UNLOCKS if passed < level for m in models]


def opening_level(activity):
    return next(int(a['level']) for a in read('ActivityUnlockInfo') if a['name'] == activity)


def room_of(level):
    place, since = max((int(u['unlockBG']), int(u['id'])) for u in read('UnlockModesInfo') if int(u['id']) < level)
    waves = (level - 1 - since) // 10                   # that the player has been there
    room = NEIGHBOURS[place][(waves - 1) % len(NEIGHBOURS[place])] if waves and place in NEIGHBOURS else HOME_ROOMS[place - 1]
    return OWN_ROOMS.get(level, room)


def kinds(recipe):
    return {w: k for w, k in zip((3, 4, 5, 6), ints(recipe['kinds'])) if k}


def wanted(recipe, level):
    """Models that must appear: new ones and a few bright ones, or on a belt the ones to collect (one a width, then the next width)."""
    room, latest = kinds(recipe), known(level)[::-1]
    if recipe['targets']:
        # The shelves hold all that is wanted, so nobody waits for the belt before an empty cupboard.
        out, widths = [], [w for w, goods in zip((3, 4, 5, 6), ints(recipe['counts'])) if goods >= GOAL]
        for i in range(int(recipe['targets'])):
            w = widths[i % len(widths)]
            out.append(next(m for m in latest if WIDTH[m] == w and m not in out))
        return out
    out = []
    for m in dict(UNLOCKS).get(level - 1, []):
        if room.get(WIDTH[m], 0) > 0:
            room[WIDTH[m]] -= 1
            out.append(m)
    # The game deals series by series, which would leave many levels in one hue. Bright goods of any series join them.
    # Once the model race is open there is one of a width at most, so that its series still gets dealt.
    draw, races = random.Random(level), level >= opening_level('ActivityModeRace')
    for w, free in room.items():
        guests = [m for m in known(level) if WIDTH[m] == w and m not in out and NAME[m] not in PLAIN and not (races and m // 100 in RACE_SERIES)]
        most = 1 if races else max(1, kinds(recipe)[w] // 2)
        out += draw.sample(guests, min(free, most, len(guests)))
    return out


def series_for(recipe, first):
    """Few series give a level its own mood; more are added until every width has enough models."""
    order = list(first) + [s for s in SERIES if s not in first]
    for n in range(len(first), len(order) + 1):
        have = [int(m['modeWidth']) for m in MODELS if int(m['modeSeries']) in order[:n]]
        if all(have.count(w) >= k for w, k in kinds(recipe).items()):
            return order[:n]
    return order


def cast(recipe, series, seed):
    """A dungeon level names one model for each of its kinds, drawn from its series."""
    draw = random.Random(seed)
    return [m for w, k in kinds(recipe).items()
            for m in draw.sample([int(m['id']) for m in MODELS if int(m['modeWidth']) == w and int(m['modeSeries']) in series], k)]


# Shelves that are built in one piece, and the level that introduces them: in waves without new goods or rooms
BUILT = [(10, 'PaintedShelf'), (133, 'BambooShelf'), (155, 'ArchedShelf'), (230, 'NeonShelf'), (314, 'StoneShelf'), (428, 'IcingShelf'), (470, 'StarShelf')]


GOODS = os.path.join(os.path.dirname(TABLES), 'goods')
with open(os.path.join(GOODS, 'board.json'), encoding='utf-8') as board:
    COLOURS = dict(re.findall(r'"ShelfWood(?!Edge)(\w+)", "base": "#(\w+)"', board.read()))
with open(os.path.join(GOODS, 'rooms.json'), encoding='utf-8') as rooms:
    WALLS = {v['id']: v['wall'][1:] for v in json.load(rooms)['variants']}


def drawing_of(number):
    """The first line of a drawing, `# Heart, Red`: the silhouette, the colour of its shelves unless they are the room's, and `round` if the
    figure paints the shape behind them."""
    path = os.path.join(LEVELS, 'drawn', f'{number}.txt')
    if not os.path.exists(path):
        return None
    with open(path, encoding='utf-8') as f:
        name, colour, outline = (f.readline().strip().split(', ') + ['', ''])[:3]
    if colour and colour not in COLOURS:
        sys.exit(f"{path}: the colour in the first line must be one of: {', '.join(COLOURS)}")
    return name, colour, outline


def distance(a, b):
    rgb = lambda text: [int(text[i:i + 2], 16) for i in (0, 2, 4)]
    return sum(abs(x - y) for x, y in zip(rgb(a), rgb(b)))


def colour_of_shape(recipe, room):
    """Later on the road, cupboards with a silhouette are painted, in turn with each colour that differs from the wall and from the drawing
    of the same ten levels: shelves of different lengths, or several beside each other. So is every second one with four full boards.
    None is yellow, because golden goods would hide there."""
    number = int(recipe['id'])
    if 70 < number <= max(ROAD) and recipe['board'] != 'drop' \
            and (recipe['lengths'] or recipe['perRow'] != '1' or recipe['rows'] == '4' and number // 2 % 2):
        drawn = (drawing_of((number - 1) // 10 * 10 + 7) or ('', ''))[1]
        clear = [c for c in 'Red Pink Orange Green Teal Blue Purple'.split() if distance(COLOURS[c], WALLS[room]) > 130 and c != drawn]
        return clear[number % len(clear)]


def falling_look(recipe, room):
    """Later on the road, falling shelves with a silhouette and every second of the others come from another room, whose wall stands out."""
    number = int(recipe['id'])
    if recipe['board'] != 'drop':
        return ''
    if 100 < number <= max(ROAD) and (recipe['lengths'] or recipe['gap'] or number % 2):
        others = [r for r in HOME_ROOMS if distance(WALLS[r], WALLS[room]) > 130]
        room = others[number // 2 % len(others)]
    return 'xialuo_full' + room


def shelves(recipe, room):
    """Five full boards, 29 wide, take turns between plain boards, boards with a back, and shelves in one piece, the newest of them most often."""
    number, plain = int(recipe['id']), dict(shelfHeight=0, boardThickness=0)
    drawing = drawing_of(number)
    colour = drawing[1] if drawing else colour_of_shape(recipe, room)
    if colour:                                      # backs as high as a row join to a silhouette
        return dict(plain, boardThickness=0 if drawing and drawing[2] else 8, shelfMaterial='ShelfWood' + colour, shelfLineMaterial='ShelfWoodEdge' + colour)
    if drawing or (recipe['board'], recipe['perRow'], recipe['columns'], recipe['rows']) != ('shelf', '1', '29', '5') or recipe['boxes'] \
            or recipe['lengths'] or number < 10:
        return plain
    known = [name for since, name in BUILT if since <= number]
    is_new = number in dict(BUILT)
    built = dict(plain, shelfMode=known[-1 if number % 2 or is_new else number % len(known)], shelfHeight=1.5)
    return built if is_new else {0: dict(plain, boardThickness=5), 2: built}.get(number % 4, plain if number <= 120 else built)


def common(recipe, room):
    belt = 1.3 if int(recipe['id']) > 90 else 1.6   # seconds from one narrow good to the next
    return dict(mapDataIndex=recipe['id'], gameTime=recipe['time'] or 0, levelHard=recipe['hard'] or 0,
                goldGoodNum=recipe['gold'] or 0, conveyorTargetNum=recipe['trayLocks'] or 0,
                conveyorTimeSpace=belt if recipe['targets'] else 0,
                BgMode='Room' + room if room else '', **dict(dict(shelfMaterial='ShelfWood' + room, shelfLineMaterial='ShelfWoodEdge' + room), **shelves(recipe, room)),
                dropShelfName=falling_look(recipe, room), BoxMode='box1' + room if recipe['boxes'] else '',
                targetEliminate=[GOAL] * int(recipe['targets'] or 0), refLevelInfoId=0, modeSeries=SERIES)


def main():
    recipes = {int(r['id']): r for r in sorted(read('LevelRecipes', LEVELS), key=lambda r: int(r['id']))}
    level_columns = ('id mapDataIndex DynamicDifficult levelHard gameTime specialMode targetEliminate unuseMode shelfMaterial shelfLineMaterial BgMode '
                     'goldGoodNum refLevelInfoId disposableLevelrewardID modeSeries conveyorTargetNum conveyorTimeSpace shelfMode boardThickness '
                     'shelfHeight dropShelfName BoxMode').split()
    rows, gifts = [], []
    for level in (n for n in recipes if n in ROAD):
        r = recipes[level]
        row = dict(common(r, room_of(level)), id=level, DynamicDifficult=r['difficulty'] or -1,
                   specialMode=wanted(r, level), disposableLevelrewardID=0)
        if level in GIFTS:
            gifts.append(dict(row, id=GIFT_ROW + level, disposableLevelrewardID=GIFTS[level]))
            row['refLevelInfoId'] = GIFT_ROW + level
        rows.append(row)
    write('LevelInfo', level_columns, rows + gifts)

    dungeon_columns = ('id mapDataIndex levelHard specialMode targetEliminate unuseMode conveyorTimeSpace conveyorTargetNum gameTime shelfMode '
                       'shelfHeight boardThickness shelfMaterial shelfLineMaterial BgMode dropShelfName BoxMode refLevelInfoId goldGoodNum modeSeries').split()
    write('DungeonLevelInfo', dungeon_columns,
          [dict(common(recipes[m], DUNGEON_ROOMS[d]), id=d * 12 + k, modeSeries=series, specialMode=cast(recipes[m], series, d * 12 + k))
           for d, look in enumerate(DUNGEON_LOOKS) for k in range(1, 13) for m in [1000 + k + 12 * (d % 2)]
           for series in [series_for(recipes[m], look)]])
    # map 1 has levels of its own, maps 2 and 3 borrow the dungeons' for the friendly way; neighbours of the hard way change places
    instance = []
    for g in (1, 2, 3):
        for k in range(1, 13):
            easy = {1: 1030, 2: 1012, 3: 1000}[g] + k
            swap = {1: k, 2: k + 1 if k % 2 else k - 1, 3: k + 2 if (k - 1) % 4 < 2 else k - 2}[g]
            instance += [(g * 100 + k, easy, 0), (g * 100 + 50 + k, 1042 + swap, 1)]
    write('InstanceLevel', dungeon_columns,
          [dict(common(recipes[m], INSTANCE_ROOMS[i // 100 - 1][hard]), id=i, levelHard=hard,
                modeSeries=series_for(recipes[m], [SERIES[i % len(SERIES)]]))
           for i, m, hard in sorted(instance)])

    # Daily levels: an even and an odd year, every day. The weekday decides the room and the shape of the shelves; in other years the same
    # themes fall on other weekdays. A day keeps its map whatever happens to the others.
    days, day = [], datetime.date(2024, 1, 1)
    while day < datetime.date(2026, 1, 1):
        number = len(days)
        recipe = recipes[1101 + 7 * (number // 7 % 8) + day.weekday()]
        days.append(dict(common(recipe, DAILY_ROOMS[day.weekday()]), id=number + 1, Day=day.strftime('%d/%m/%Y')))
        day += datetime.timedelta(days=1)
    write('DailyLevelInfo', ('id Day mapDataIndex specialMode unuseMode shelfMode shelfHeight boardThickness shelfMaterial shelfLineMaterial BgMode '
                             'gameTime dropShelfName BoxMode modeSeries').split(), days)
    print(f'{len(rows)} levels, {len(gifts)} with a gift; {len(days)} days')


if __name__ == '__main__':
    main()
