#!/usr/bin/env python3
"""Writes the museum's tables that follow a formula. Run it after a change, and commit what it has written.

`./check MuseumEconomy` plays the result and tells how long each floor takes.
"""

import json
import re
from pathlib import Path

TABLES_PER_FLOOR = 3
FRAMES = [1, 2, 2, 3, 2, 3, 3, 2, 3, 3]  # of each floor
BUILD_MINUTES = [5 / 60, 5, 30, 60, 90, 120, 180, 240, 360, 480]
STAGE_STARTS = [1, 10, 25, 50]  # a new look, and twice the income
TOP_LEVEL = 60

# From floor to floor prices grow faster than income, so each takes longer than the one below.
INCOME_PER_FLOOR = 12
PRICE_PER_FLOOR = 20
# The first floor's stands in the order of their prices. The guide's gifts pay for the floor, the first table, two
# levels and the frame.
FIRST_FLOOR_PRICE = 20
STAND_PRICES = [20, 400, 2000, 8000, 14000, 22000]
STAND_INCOMES = [2, 3, 6, 12, 16, 22]
SECOND_FLOOR_PRICE = 40000
INCOME_PER_LEVEL = 1.07
FIRST_LEVEL_SECONDS = 15  # of its own income, for a first-floor stand's second level
LEVEL_SECONDS_PER_LEVEL = 1.08

MONEY, VISITOR, SAFE, STAR = 1, 2, 3, 4
STAFF_LEVELS = 5
# Quality and skills; the later skills open at levels 3 and 5.
STAFF = {
    90001: (0, [VISITOR]),
    90002: (0, [SAFE, MONEY]),
    90003: (0, [MONEY]),
    90004: (0, [VISITOR, MONEY]),
    90005: (0, [MONEY, STAR]),
    90006: (1, [STAR, MONEY]),
    90007: (1, [MONEY, SAFE]),
    90008: (1, [VISITOR, SAFE]),
    90009: (1, [STAR, VISITOR]),
    90010: (1, [MONEY, VISITOR]),
    90011: (2, [SAFE, MONEY, VISITOR]),
    90012: (2, [VISITOR, STAR, MONEY]),
    90013: (2, [MONEY, VISITOR, STAR]),
}
SKILL_STEP = {MONEY: 0.05, VISITOR: 0.06, SAFE: 0.02, STAR: 0.04}
# In whole percents, as the cards show them. Each floor counts anew what all who work add to the stars and take from the
# thieves, and ten floors must leave some thieves.
SHIFT_SKILL_STEP = {MONEY: 0.08, VISITOR: 0.09, SAFE: 0.01, STAR: 0.01}

# A book of exhibits for each decode chapter. Each level gives a painting, and its curios as {goal: exhibit}. Saves know
# exhibits by their numbers. Those of a new level come from its id: 51000 + id, and 52000 + 10 x id + goal.
BOOKS = [
    {"01": (51001, {4: 52020, 23: 52010}), "60": (51018, {1: 52034}), "03": (51003, {1: 52028, 2: 52037}),
     "04": (51004, {1: 52012, 2: 52008}), "05": (51005, {1: 52025, 2: 52036}), "06": (51006, {1: 52011, 2: 52021}),
     "07": (51007, {1: 52026, 2: 52042}), "08": (51008, {1: 52004, 2: 52015, 3: 52043})},
    {"09": (51009, {1: 52032, 2: 52038}), "10": (51010, {1: 52005, 2: 52033}), "11": (51011, {1: 52001, 2: 52027}),
     "12": (51012, {1: 52022, 2: 52031}), "13": (51013, {1: 52009, 2: 52044}), "14": (51014, {1: 52018, 2: 52030}),
     "15": (51015, {1: 52019, 2: 52035})},
    {"16": (51016, {1: 52017, 2: 52040}), "17": (51017, {1: 52014, 2: 52046}), "02": (51002, {2: 52006, 10: 52003}),
     "32": (51019, {1: 52016}), "47": (51020, {1: 52023, 2: 52024}), "36": (51021, {1: 52007, 2: 52039}),
     "45": (51022, {1: 52045, 2: 52013}), "30": (51023, {1: 52002, 2: 52029}),
     "27": (51027, {1: 52271, 2: 52272}),
     "29": (51029, {1: 52291, 2: 52292}),
     "33": (51033, {1: 52331, 2: 52332}),
     "35": (51035, {1: 52351, 2: 52352}),
     "38": (51038, {1: 52381, 2: 52382}),
     "40": (51040, {1: 52401, 2: 52402}),
     "43": (51043, {1: 52431, 2: 52432}),
     "46": (51046, {1: 52461, 2: 52462}),
     "48": (51048, {1: 52481, 2: 52482}),
     "51": (51051, {1: 52511, 2: 52512}),
     "54": (51054, {1: 52541, 2: 52542}),
     "56": (51056, {1: 52561, 2: 52562}),
     "59": (51059, {1: 52591, 2: 52592}),
     "62": (51062, {1: 52621, 2: 52622}),
     "64": (51064, {1: 52641, 2: 52642}),
     "67": (51067, {1: 52671, 2: 52672}),
     "70": (51070, {1: 52701, 2: 52702}),
     "72": (51072, {1: 52721, 2: 52722}),
     "75": (51075, {1: 52751, 2: 52752}),
     "79": (51079, {1: 52791, 2: 52792})},
    {"81": (51024, {1: 52041}), "82": (51025, {1: 52047})},
]
# The last book has the paintings of the puzzles and find pictures, in sets with names of their own. A painting's number
# is 51100 + that of its level's head. Levels that the list of decode no longer has are left out.
PICTURE_SETS = {
    1001: ["CP20", "CP45"],
    1002: ["CP21", "CP35"],
    1003: ["92", "CP05", "CP23", "CP51"],
    1004: ["CP22", "CP25", "CP56", "CP65"],
    1005: ["91", "CP24", "94"],
    1006: ["CP07", "CP43", "CP49"],
    1007: ["CP27", "CP30", "CP38", "CP66"],
    1008: ["CP29", "CP32", "CP41"],
    1009: ["CP53"],
    1010: ["CP33", "CP48", "CP59"],
    1011: ["93"],
    1012: ["CP46", "CP61", "CP62"],
    1013: ["CP40", "CP54", "CP64"],
}
BONUS_PER_EXHIBIT = 0.02  # in a completed set

COINS, INCOME_SECONDS, GLASS_PIECE = 43004, 43007, 43008


def write(name, purpose, rows):
    lines = ",\n".join(json.dumps(row, separators=(",", ":")) for row in rows)
    text = f"// {purpose}\n// Written by museum.py.\n[\n{lines}\n]\n"
    Path(__file__).with_name(name + ".json").write_text(text, encoding="utf-8")


def coins(amount):
    """Three digits and zeros, as the game shows it."""
    whole = round(amount)
    return str(round(whole, 3 - len(str(whole))))


def floors():
    return range(1, len(FRAMES) + 1)


def stands(floor):
    """The keys of a floor's stands, cheapest first: a table and a frame take turns."""
    tables = [floor * 1000 + 101 + i for i in range(TABLES_PER_FLOOR)]
    frames = [floor * 1000 + 201 + i for i in range(FRAMES[floor - 1])]
    return sorted(tables + frames, key=lambda key: (key % 100, key))


def floor_rows():
    for floor in floors():
        price = FIRST_FLOOR_PRICE if floor == 1 else SECOND_FLOOR_PRICE * PRICE_PER_FLOOR ** (floor - 2)
        yield {"id": floor, "unlock": False, "cost": coins(price), "time": round(60 * BUILD_MINUTES[floor - 1]),
               "frameNumber": FRAMES[floor - 1], "tableNumber": TABLES_PER_FLOOR, "floorname_id": f"Floorname_{floor}"}


def stand_rows():
    for floor in floors():
        for key, price in zip(stands(floor), STAND_PRICES):
            is_table = key % 1000 < 200
            yield {"id": key, "type": int(is_table), "cost": coins(price * PRICE_PER_FLOOR ** (floor - 1)),
                   "nameNum": key % 100, "textID": "TableName" if is_table else "FrameName"}


def level_rows(floor, key, first_income):
    income = 0
    for level in range(1, TOP_LEVEL + 1):
        stage = sum(level >= start for start in STAGE_STARTS)
        exact = first_income * INCOME_PER_LEVEL ** (level - 1) * 2 ** (stage - 1)
        income = max(exact * INCOME_PER_FLOOR ** (floor - 1), income + 1)  # every level must show
        seconds = FIRST_LEVEL_SECONDS * LEVEL_SECONDS_PER_LEVEL ** (level - 1)
        price = income * seconds * (PRICE_PER_FLOOR / INCOME_PER_FLOOR) ** (floor - 1)
        yield {"id": key, "stage": stage, "level": level, "minLevel": STAGE_STARTS[stage - 1],
               "maxLevel": (STAGE_STARTS + [TOP_LEVEL])[stage], "outputGold": coins(income),
               "upConsumption": coins(price), "peopleNum": round(0.02 + 0.002 * level, 3)}


def output_rows():
    for floor in floors():
        for key, income in zip(stands(floor), STAND_INCOMES):
            yield from level_rows(floor, key, income)


def exhibit(number, source, book, is_curio):
    return {"id": number, "type": int(is_curio), "name": source, "name_id": source, "page": book,
            "itemname_id": f"Itemname_{number}", "itemdes_id": "Itemdes_things" if is_curio else "Itemdes_painting"}


def exhibits_by_level():
    """The book, the head and the exhibits of each level."""
    for book, chapter in enumerate(BOOKS, 1):
        for head, (painting, curios) in chapter.items():
            rows = [exhibit(number, f"{head}_{goal}", book, True) for goal, number in curios.items()]
            yield book, head, [exhibit(painting, f"{head}_painting", book, False)] + rows


def pictures_by_set():
    """The number of each set of pictures, and its exhibits."""
    levels = Path(__file__).parents[1].joinpath("Configs/WebDecodeConfig_Android.json").read_text(encoding="utf-8")
    heads = re.findall(r'"assetName": "([^_]+)_', levels)
    for group, members in PICTURE_SETS.items():
        rows = [exhibit(51100 + int(head.removeprefix("CP")), f"{head}_painting", len(BOOKS) + 1, False)
                | {"itemname_id": f"Decodelevel{head}"} for head in members if head in heads]
        if rows:
            yield group, rows


def set_of(group, text, rows):
    return {"group_id": group, "multiply": round(BONUS_PER_EXHIBIT * len(rows), 2), "text_id": text,
            "item": [row["id"] for row in rows]}


def book_rows():
    """What a scene gives is a set, under the level's name."""
    for book in range(1, len(BOOKS) + 1):
        sets = [set_of(int(head), f"Decodelevel{head}", rows)
                for own_book, head, rows in exhibits_by_level() if own_book == book]
        yield {"id": book, "infos": sets}
    pictures = [set_of(group, f"PictureSet{group}", rows) for group, rows in pictures_by_set()]
    yield {"id": len(BOOKS) + 1, "infos": pictures}


def tasks_of(floor, with_residents):
    """What to do on a floor, as (type, target, value)."""
    if floor > 1:
        yield "unlockFloor", floor, 1
    for key in stands(floor):
        yield "unlockTable", key, 1
        yield "tableLevel", key, 5 if floor == 1 else 10
    if with_residents:
        for kind in ["gashapon", "strokeCat"] + ["avatarRecruit"] * (floor > 1):
            yield kind, 0, 1
    yield "tableLevel", stands(floor)[0], 10 if floor == 1 else 25


def task_rows(first_id, with_residents):
    chain = [task for floor in floors() for task in tasks_of(floor, with_residents)]
    for index, (kind, target, value) in enumerate(chain):
        if index < 2:  # there is hardly any income yet
            prop, amount = COINS, 50
        elif kind == "unlockFloor" or index % 6 == 5:
            prop, amount = GLASS_PIECE, 1
        else:
            prop, amount = INCOME_SECONDS, 15 + index
        yield {"id": first_id + index, "taskName": f"{kind}_{target}_{value}", "taskType": kind,
               "typeValue": [{"type": target, "value": value}], "reward": {"propID": prop, "num": amount}}


def skill_id(kind, quality, level):
    return 80000 + 1000 * kind + 100 * quality + level


def skill_rows(levels, steps):
    for kind, step in steps.items():
        for quality in range(3):
            for level in levels:
                yield {"skill_ID": skill_id(kind, quality, level), "skillType": kind,
                       "value": round(step * (quality + 1) * level, 3)}


def staff_level(quality, kinds, level):
    row = {"level": level, "skills": [], "limit": [], "targetSkills": []}
    for slot, kind in enumerate(kinds):
        opens_at = 1 + 2 * slot
        improves_at = min(max(level + 1, opens_at), STAFF_LEVELS)
        row["skills"].append(skill_id(kind, quality, level - 2 * slot) if level >= opens_at else -1)
        row["limit"].append(improves_at if level < STAFF_LEVELS else -1)
        row["targetSkills"].append(skill_id(kind, quality, improves_at - 2 * slot))
    return row


def staff_rows():
    for member, (quality, kinds) in STAFF.items():
        yield {"id": member, "overflow": 300 * (quality + 1),
               "infos": [staff_level(quality, kinds, level) for level in range(STAFF_LEVELS + 1)]}


def shift_rows():
    for member, (quality, kinds) in STAFF.items():
        yield {"id": member, "skills": [skill_id(kind, quality, 1) for kind in kinds],
               "workTime": 600 * (quality + 1), "restTime": 300 * (quality + 1), "adMax": 5 * (quality + 1)}


if __name__ == "__main__":
    write("WebMuseumConfig", "The floors.", floor_rows())
    write("WebMuseumTableUnlockConfig", "The stands, by floor x 1000 + id: tables from 101, frames from 201.",
          stand_rows())
    write("WebMuseumBasicOutputConfig", "Every level of every stand.", output_rows())
    write("WebMuseumThingsConfig", "The exhibits.",
          [row for _, _, rows in exhibits_by_level() for row in rows] +
          [row for _, rows in pictures_by_set() for row in rows])
    write("WebMuseumThingsGroupConfig", "The books of collection sets.", book_rows())
    write("MuseumTaskDataConfig", "The chain of tasks.", task_rows(1, False))
    write("MuseumTaskDataConfig_02", "The chain of tasks, with pets and staff.", task_rows(1001, True))
    write("MuseumAvatarDataConfig", "The skills of the staff at each level.", staff_rows())
    write("MuseumAvatarSkillDataConfig", "The strength of each skill.", skill_rows(range(1, STAFF_LEVELS + 1), SKILL_STEP))
    write("MuseumAvatarDataConfig_2", "The shifts of the second staff system.", shift_rows())
    write("MuseumAvatarSkillDataConfig_2", "Its skills, which act on all floors at once.",
          skill_rows([1], SHIFT_SKILL_STEP))
