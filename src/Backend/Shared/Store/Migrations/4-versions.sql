-- With the version of its file, as players were told it last by the end; empty where nobody has heard of it. And what it has cut short.
ALTER TABLE turns ADD COLUMN version TEXT NOT NULL DEFAULT '';
ALTER TABLE turns ADD COLUMN cut INTEGER NOT NULL DEFAULT 0;
-- What a wrong beginning has left behind the one that goes on.
DELETE FROM turns WHERE held < (SELECT max(held) FROM turns AS other WHERE other.kind = turns.kind)
  AND number > (SELECT min(number) FROM turns AS other WHERE other.kind = turns.kind AND held = (SELECT max(held) FROM turns AS last WHERE last.kind = turns.kind));
-- Nor does anybody go on there: its number is the next one's. Where nothing was put back, a higher number comes from a clock that was behind, and stays.
UPDATE playerStates SET state = json_set(state, '$.earlier', (
    SELECT json_group_array(json(value)) FROM json_each(state, '$.earlier')
    WHERE value ->> '$.season' < coalesce(state ->> '$.season', state ->> '$.number', state ->> '$.quest')))
  WHERE json_array_length(state, '$.earlier') > 0 AND coalesce(state ->> '$.season', state ->> '$.number', state ->> '$.quest') > 0
    AND EXISTS (SELECT 1 FROM turns WHERE held > 0);
ALTER TABLE turns DROP COLUMN held;
-- The places of an event, whose prizes stand in another file.
INSERT INTO turns (kind, number, name, place, begins, since, until)
  SELECT 'collectionEvent places', number, name, place, begins, since, until FROM turns WHERE kind = 'collectionEvent';
-- Without it each turn would read all that all players were ever told: with 100,000 of them that takes a quarter of an hour.
CREATE INDEX toldByName ON told (name, at);
UPDATE turns SET version = coalesce((
  SELECT version FROM told WHERE at <= 1000 * unixepoch(until) AND told.name = CASE kind
    WHEN 'league' THEN 'leagues' WHEN 'country board' THEN 'leaderboards' WHEN 'friends board' THEN 'leaderboards' WHEN 'treasure trail' THEN 'treasureTrail'
    WHEN 'daily challenge' THEN 'dailyChallenge' WHEN 'collectionEvent places' THEN 'collectionEvent' ELSE turns.name END
  ORDER BY at DESC, id DESC LIMIT 1), '');
DROP INDEX toldByName;
-- A newcomer's quest is as they were told it.
UPDATE playerStates SET state = json_set(state, '$.starterVersion', (
    SELECT version FROM told WHERE told.pid = playerStates.pid AND told.name = state ->> '$.starterQuest' ORDER BY id DESC LIMIT 1))
  WHERE name = 'QuestState' AND EXISTS (SELECT 1 FROM told WHERE told.pid = playerStates.pid AND told.name = state ->> '$.starterQuest');
