-- Those for everybody change with their row as long as they aren't opened.
ALTER TABLE letters ADD COLUMN isForAll INTEGER NOT NULL DEFAULT 0;
UPDATE letters SET isForAll = 1
  WHERE name IN ('welcome', 'first day', 'third day', 'first week', 'second week', 'first month', 'news 2026-12', 'new year 2027');
