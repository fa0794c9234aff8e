-- When players came first to each, in place of what it has cut short. That was while the other one ran, or waited for its time.
ALTER TABLE turns ADD COLUMN seen TEXT NOT NULL DEFAULT '';
UPDATE turns SET seen = (
  WITH RECURSIVE chain(number, since, cut) AS (
    SELECT turns.number, turns.since, turns.cut
    UNION ALL SELECT other.number, other.since, other.cut FROM chain JOIN turns AS other
      ON other.kind = turns.kind AND other.number = chain.cut WHERE chain.cut < chain.number)
  SELECT since FROM chain ORDER BY unixepoch(since) DESC LIMIT 1);
ALTER TABLE turns DROP COLUMN cut;
