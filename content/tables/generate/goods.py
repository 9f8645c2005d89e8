#!/usr/bin/env python3
"""Writes GoodModelInfo, ModelCollectionInfo and UnlockModesInfo from the goods' descriptions.

  goods.py [folder]      default: content/goods

One JSON file a series: {"series": ..., "goods": [{"id", "name", "series", "w", "h", "gold", ...}]}, w and h in grid units.
Ids: series number x 100 + place in its file, so add new goods at the END of a file and new series at the end of ORDER.
Every good also needs a place in UNLOCKS."""
import glob, json, os, sys

from sheets import TABLES, write

# series in the order of the album; the title is a localisation key
ORDER = [('pantry', 'Pantry'), ('bakery', 'Bakery'), ('garden', 'Garden'), ('toys', 'Toy Shelf'),
         ('home', 'Cosy Home'), ('party', 'Party'), ('seaside', 'Seaside'), ('winter', 'Winter'),
         ('jungle', 'Jungle'), ('music', 'Music Room'), ('noodles', 'Noodle Bar'), ('fairytale', 'Fairy Tale'), ('space', 'Outer Space')]
# Passed levels -> goods that become known. Every step mixes widths and colours, and the brightest toys come first.
# Level 1 shows the first ones of each width. Bakery, toys and home are complete before the model race opens.
UNLOCKS = {
    0: 'rocket penguin cupcake tomato_sauce cactus ice_lolly duck apple donut teddy alarm_clock cereal car gift pumpkin toy_bus',
    3: 'sunflower beach_ball snail',
    6: 'milk_carton toadstool watermelon',
    10: 'macarons robot watering_can',
    14: 'nesting_doll honey piggy_bank',
    19: 'party_hat cheese steam_train',
    24: 'spray_bottle yarn chocolate_cake',
    30: 'olive_oil telephone teapot',
    37: 'coffee toast croissant',
    45: 'candle lamp bread',
    54: 'popcorn flour eggs',
    64: 'berry_soda sweet balloon_dog',
    76: 'milkshake bucket crab flamingo sun_cream sailing_boat birthday_cake whale',
    90: 'lantern cocoa gingerbread_house sledge snowman woolly_hat snow_globe fir_tree',
    # Then a pair in each ten levels that bring no new room or shelf, one series after the other
    104: 'elephant parrot',
    144: 'lion crocodile',
    164: 'panda giraffe',
    174: 'tree_frog zebra',
    184: 'toucan turtle',
    214: 'coconut pineapple',
    234: 'drum piano',
    244: 'disco_ball microphone',
    254: 'headphones maracas',
    284: 'melody xylophone',
    304: 'jukebox gramophone',
    324: 'accordion ukulele',
    334: 'lucky_cat bubble_tea',
    344: 'koi onigiri',
    354: 'octopus dango',
    384: 'ramen maki',
    404: 'sushi fan',
    414: 'dumplings soy_sauce',
    434: 'unicorn knight',
    444: 'dragon potion',
    454: 'castle owl',
    474: 'slipper crown',
    484: 'magic_lamp magic_wand',
    494: 'treasure_chest wizard_hat',
    524: 'ufo astronaut',
    544: 'comet alien',
    554: 'planet arcade',
    564: 'satellite moon',
    574: 'moon_rover globe',
    584: 'telescope lava_lamp',
}
SHOWN = (2, 3, 6, 8)                                   # the window that shows new goods has these many places
# background n + 2 after so many passed levels (1 is there from the start); the last one must be a full hundred
BACKGROUNDS = [6, 12, 20, 28, 36, 45, 55, 68, 78, 87, 100, 120, 190, 260, 360, 500]
COVERS = {'party': 'birthday_cake'}                   # in the middle of the series' tile; otherwise its first good
SERIES_REWARD = 201                                   # RewardSetInfo 201 = first series, 202 = second, ...


def read(folder):
    goods = {}
    for path in sorted(glob.glob(os.path.join(folder, '*.json'))):
        with open(path, encoding='utf-8-sig') as f:
            data = json.load(f)
        if isinstance(data, dict) and isinstance(data.get('goods'), list):
            for g in data['goods']:
                goods.setdefault(g.get('series') or data['series'], []).append(g)
    return goods


def unlocks(ids):
    """Passed levels -> ids of the models that become known."""
    listed = ' '.join(UNLOCKS.values()).split()
    if sorted(listed) != sorted(ids):
        sys.exit('UNLOCKS in content/tables/generate/goods.py says after which level a good becomes known, and must name every good once. Look for: '
                 + ' '.join(sorted(name for name in {*listed, *ids} if listed.count(name) != (name in ids))))
    for level, names in UNLOCKS.items():
        if level and len(names.split()) not in SHOWN:
            sys.exit(f'UNLOCKS in content/tables/generate/goods.py has {len(names.split())} goods after level {level}. The window that shows them '
                     f'has places for {", ".join(map(str, SHOWN))}, so a single good fits beside a pair, or into the first step, which no window shows')
    return {level: [ids[name] for name in names.split()] for level, names in UNLOCKS.items()}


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
                sys.exit(f'content/goods: "{g["id"]}" is described twice; give one of them another id')
            ids[g['id']] = number[s] * 100 + place
            models.append([ids[g['id']], g['id'], number[s], g['h'], g['w'], int(bool(g.get('gold'))), 0, ''])
    rows = unlocks(ids)
    write('GoodModelInfo', ['id', 'modeName', 'modeSeries', 'modeHeight', 'modeWidth', 'isCanGold', 'isRare', 'getWay'], models)
    write('ModelCollectionInfo', ['id', 'bgName', 'iconName', 'windownName', 'windownTitle', 'titleName', 'modeSeries', 'activity', 'reward'],
          [[number[s], f'SeriesTile_{s}', COVERS.get(s, goods[s][0]['id']), f'SeriesWindow_{s}', f'SeriesTitle_{s}', dict(ORDER).get(s, s.title()),
            '|'.join(str(ids[g['id']]) for g in goods[s]), 0, SERIES_REWARD + number[s] - 1] for s in names])
    backgrounds = {0: 1, **{level: n for n, level in enumerate(BACKGROUNDS, 2)}}
    write('UnlockModesInfo', ['id', 'unlockModes', 'unlockBG', 'isCanShow'],
          [[level, '|'.join(map(str, rows.get(level, []))), backgrounds.get(level, 0), int(level > 0 and len(rows.get(level, [])) in SHOWN)]
           for level in sorted({*rows, *backgrounds})])
    print(f'{len(models)} goods in {len(names)} series, the last ones after level {max(rows)}')


if __name__ == '__main__':
    main()
