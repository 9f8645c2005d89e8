"""Pictures, rooms and sounds that the tables name: each must lie in the folder that the build packs it from."""
import csv, glob, json, os

CONTENT = os.path.join(os.path.dirname(os.path.realpath(__file__)), '..', '..')


def names(pattern):
    """The files of a pattern below content/, without their ending: "ui/help" for pictures/icons/ui/help.svg."""
    folder = os.path.join(CONTENT, pattern.split('*')[0])
    return {os.path.relpath(path, folder).rsplit('.', 1)[0] for path in glob.glob(os.path.join(CONTENT, pattern), recursive=True)}


def check(tables):
    with open(os.path.join(CONTENT, 'pictures', 'names.csv'), encoding='utf-8-sig', newline='') as f:
        pictures = {row['name'] for row in csv.DictReader(f)} | names('pictures/kit/*.svg') | names('pictures/icons/**/*.svg')
    homes = names('pictures/backgrounds/*.svg')
    with open(os.path.join(CONTENT, 'goods', 'rooms.json'), encoding='utf-8-sig') as f:
        rooms = {'Room' + room['id'] for room in json.load(f)['variants']} | {'Room'}
    sounds = names('sounds/effects/*.json') | names('sounds/music/*.json')
    # table and its columns, what they may name, and where that lies
    named = [('InPurchaseConfig icon|PropInfo icon|CardCcollectInfo Icon|CardCcollectGroupInfo Icon ActivityIconName|'
              'Activity_CollectInfo CollectItemIcon RewardIcon|Activity_BPLvlInfo NormalRewardIcon VIPRewardIcon', pictures, 'pictures/names.csv'),
             ('BGCollectionInfo bgName', homes, 'pictures/backgrounds'),
             ('BGCollectionInfo resName', {home.replace('Home_', 'Small_', 1) for home in homes}, 'pictures/backgrounds'),
             ('LevelInfo BgMode|DailyLevelInfo BgMode|DungeonLevelInfo BgMode|InstanceLevel BgMode', rooms, 'goods/rooms.json'),
             ('SoundInfo filePath', sounds, 'sounds')]
    findings = []
    for places, known, folder in named:
        for table, *columns in map(str.split, places.split('|')):
            findings += [(table, row['id'], column, f'"{row[column]}" is not in content/{folder}')
                         for row in tables[table].rows for column in columns if row[column] and row[column] not in known]
    return findings
