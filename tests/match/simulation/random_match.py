#!/usr/bin/env python3
"""Writes a random but plausible set of match tables, a match input and a script of user actions.

    random_match.py SEED FOLDER     makes FOLDER/tables/*.txt, FOLDER/input.json and FOLDER/script.json
"""
import json
import pathlib
import random
import sys

BASE = ["dribble", "pass", "disturb", "steal", "point2", "point3", "dunk", "block", "rebound"]
RATES = ["atk", "def", "hit_rate", "hit_rate3", "hit_dunk"]
LEVELS = 10
PASSIVE = range(400001, 400041)
ACTIVE = range(500001, 500031)
TACTICS = range(300, 313)
PLAYERS = range(100001, 100061)
PLAYS = [100 * family + play for family in range(1, 7) for play in range(1, 9)]


def levels(rng, low, high, digits=3):
    start = rng.uniform(low, high)
    return [round(start * (1 + 0.1 * level), digits) for level in range(LEVELS)]


def effects(rng, most):
    row = {key: [0] * LEVELS for key in BASE + RATES}
    for key in rng.sample(BASE + RATES, rng.randint(0, most)):
        sign = rng.choice([1, 1, -1])
        if key in RATES:
            row[key] = levels(rng, sign * 0.01, sign * 0.08)
        elif rng.random() < 0.5:
            row[key] = levels(rng, sign * 0.03, sign * 0.2)
        else:
            row[key] = levels(rng, sign * 2, sign * 30, 0)
    return row


def passive_skill(rng, _):
    return effects(rng, 3) | {
        "aura": rng.choice([1, 2, 2]), "prefix": rng.randint(1, 12), "requirement": rng.randint(0, 6),
        "target": rng.randint(0, 4), "chance": levels(rng, 0.05, 0.5)}


def active_skill(rng, _):
    row = effects(rng, 4) | {
        "ATT": rng.choice([1, 2]), "CD": rng.randint(4, 20), "last": rng.randint(0, 6),
        "binding": rng.choice(PLAYERS), "exclusive_addition": round(rng.uniform(0, 0.5), 2),
        "exclusive_cd": rng.randint(0, 4), "no_tag_effect": round(rng.uniform(-0.5, 0), 2),
        "SKILL_TAG": rng.randint(1, 6), "target": rng.randint(0, 4), "is_shoot": rng.choice([0, 0, 1]),
        "skill_shoot_type": rng.randint(0, 2), "pos_restrict": rng.choice([2, 3]), "ball_owner": 1}
    if rng.random() < 0.15:
        del row["ATT"]
    return row


def plays(rng, emptiness):
    def some():
        return [] if rng.random() < emptiness else rng.sample(PLAYS, rng.randint(1, 6))
    return {"in": [some() for _ in range(5)], "out": [some() for _ in range(5)]}


def formula(rng, _):
    def rates():
        shares = [rng.uniform(0.05, 1) for _ in range(5)]
        return [round(share / sum(shares), 4) for share in shares] if rng.random() < 0.6 else \
            [round(share, 2) for share in shares]
    row = {"linerate": [round(rng.uniform(0.2, 1), 2), round(rng.uniform(0.2, 1), 2)],
           "insiderate": rates(), "outsiderate": rates()}
    if rng.random() < 0.8:
        row["runoff_statis"] = plays(rng, 0.2)
    return row


def tables(rng):
    def rows(ids, make):
        return {str(row): make(rng, row) for row in ids}

    def tactic(_, row):
        def counter():
            return rng.choice([0, rng.choice(TACTICS)])
        kinds = ["C_effect", "PF_effect", "SF_effect", "SG_effect", "PG_effect"]
        return {kind: rng.choice([1, 1, round(rng.uniform(0.9, 1.3), 2)]) for kind in kinds} | {
            "ID": row, "suppress_id1": counter(), "suppress_id2": counter()}

    def strategist(_, row):
        return {key: levels(rng, -0.05, 0.15) for key in rng.sample(RATES, 3)} | {
            "ID": row, "cooldown": rng.randint(5, 30)} | ({"last": rng.randint(1, 8)} if rng.random() < 0.8 else {})

    def sequence(_, row):
        length = rng.choice([1, 2, 3, 4, 5, 5])
        return {"Play_Sequence": "".join(str(digit) for digit in rng.choices(range(1, 6), k=length))}

    return {
        "tac_runoff": rows(PLAYS, sequence),
        "passiveskill": rows(PASSIVE, passive_skill),
        "skill": rows(ACTIVE, active_skill),
        "tactics": rows(TACTICS, tactic),
        "military": rows(range(600001, 600011), strategist),
        "initail": {"INIT_PLAYER_HP": {"value": 10000}, "tacitic_restraint": {"value": 0.1},
                    "passive_skill_combat_power": {"value": 15}},
        "skill_tag_player_data": rows([p for p in PLAYERS if rng.random() < 0.8],
                                      lambda *_: {f"skill_tag{n}": rng.randint(0, 7) for n in range(1, 5)}),
        "formula_data_battle": rows(TACTICS, formula) | {
            "total_runoff_statis": plays(rng, 0),
            "COE_ATTACH_FORM": {"value": [1, 2, 2, 3, 4]},
            "COE_REBOUND": {"value": [0.35, 0.3, 0.15, 0.1, 0.1]}, "COE_REBOUND2": {"value": 0.5}},
        "battlepower_Sheet1": {str(position): {key: round(rng.uniform(0.2, 2), 2) for key in BASE}
                               for position in range(1, 6)},
    }


def player(rng, player_id, fields):
    """`fields` are the optional ones, which real inputs give to all players or to none."""
    def rate():
        return round(rng.uniform(-0.05, 0.05), 3)
    row = {"player_id": player_id} | {key: rng.randint(40, 260) for key in BASE}
    if rng.random() < 0.1:
        row[rng.choice(BASE)] = 0
    optional = {
        "equip_plus": lambda: {key: rng.randint(-5, 60) for key in BASE} if rng.random() < 0.8 else [],
        "energy": lambda: rng.choice([10000, 10000, rng.randint(0, 10000)]),
        "max_energy": lambda: 10000,
        "star_buff": lambda: rng.randint(90, 140),
        "shift_2": lambda: round(rng.uniform(0.5, 2), 2),
        "shift_3": lambda: round(rng.uniform(0.5, 2), 2),
        "pos_1": lambda: rng.randint(1, 5),
        "atk": rate, "def": rate, "hit_rate": rate, "hit_rate3": rate, "hit_dunk": rate,
        "passiveSkills": lambda: [[skill, rng.randint(1, LEVELS)] for skill in rng.sample(PASSIVE, rng.randint(0, 3))],
        "activeSkill": lambda: rng.choice([[], [rng.choice(ACTIVE), rng.randint(1, LEVELS)]]),
    }
    row |= {key: value() for key, value in optional.items() if key in fields}
    if "skilled" in fields:
        row |= {"passiveSkills": [[skill, rng.randint(1, LEVELS)] for skill in rng.sample(PASSIVE, 3)],
                "activeSkill": [rng.choice(ACTIVE), rng.randint(1, LEVELS)]}
    return row


def match_input(rng):
    skilled = rng.random() < 0.4
    fields = {"equip_plus", "energy", "max_energy"} | ({"skilled"} if skilled else set())
    fields |= set(rng.sample(["star_buff", "shift_2", "shift_3", "pos_1", "atk", "def", "hit_rate", "hit_rate3",
                              "hit_dunk", "passiveSkills", "activeSkill"], rng.randint(2, 11)))
    if rng.random() < 0.1:
        fields.discard("energy")
    ids = rng.sample(PLAYERS, 20)

    def team(number, players):
        def choice():
            return [rng.choice(TACTICS), rng.randint(0, 20), rng.choice(TACTICS), rng.randint(0, 20)]
        row = {"team_id": rng.randint(1, 30), "name": f"队伍 \"{number}\"", "tactics": [choice(), choice()],
               "junshiSkill": rng.choice([[], [600001, 3]]),
               "players": [player(rng, each, fields) for each in players]}
        if rng.random() < 0.3:
            row["position_bufs"] = [rng.randint(-10, 20) for _ in range(5)]
        return row
    size = 10 if skilled else rng.randint(5, 10)
    return [team(1, ids[:size]), team(2, ids[10:10 + (10 if skilled else rng.randint(5, 10))])]


def script(rng, teams):
    actions = []
    for turn in sorted(rng.sample(range(1, 121), rng.randint(0, 25))):
        action = {"after_turn": turn}
        if rng.random() < 0.6:
            action["cast"] = [rng.choice([1, 1, 1, 2]), rng.randint(1, 5)]
        if rng.random() < 0.2:
            action["strategist"] = [rng.randint(0, 1), rng.randint(600001, 600010), rng.randint(1, LEVELS)]
        if rng.random() < 0.3:
            size = len(teams[0]["players"])
            action["subs"] = [[[rng.randint(1, 5), rng.randint(1, size)] for _ in range(rng.randint(0, 3))], []]
        if rng.random() < 0.03:
            action["finish"] = True
        actions.append(action)
    return actions


def main():
    rng = random.Random(int(sys.argv[1]))
    folder = pathlib.Path(sys.argv[2])
    (folder / "tables").mkdir(parents=True, exist_ok=True)
    for name, table in tables(rng).items():
        (folder / "tables" / f"{name}.txt").write_text(json.dumps(table, ensure_ascii=False))
    teams = match_input(rng)
    (folder / "input.json").write_text(json.dumps(teams, ensure_ascii=False))
    (folder / "script.json").write_text(json.dumps(script(rng, teams)))


if __name__ == "__main__":
    main()
