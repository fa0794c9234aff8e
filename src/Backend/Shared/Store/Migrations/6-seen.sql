-- When players came first to each, in place of what it has cut short. That was while the other one ran, or waited for its time.
ALTER TABLE turns ADD COLUMN seen TEXT NOT NULL DEFAULT '';
UPDATE turns SET seen = (
  WITH RECURSIVE chain(number, since, cut) AS (
    SELECT turns.number, turns.since, turns.cut
    UNION ALL SELECT other.number, other.since, other.cut FROM chain JOIN turns AS other
      ON other.kind = turns.kind AND other.number = chain.cut WHERE chain.cut < chain.number)
  SELECT since FROM chain ORDER BY unixepoch(since) DESC LIMIT 1);
-- Or they wait for it by now. What else is still to come a clock has left that was ahead: the one before isn't over, or missing.
UPDATE turns SET seen = strftime('%Y-%m-%dT%H:%M:%SZ', $now, 'unixepoch') WHERE unixepoch(seen) > $now AND (cut > 0 OR EXISTS (
  SELECT 1 FROM turns AS other WHERE other.kind = turns.kind AND other.number = turns.number - 1 AND unixepoch(other.until) <= $now));
ALTER TABLE turns DROP COLUMN cut;
