-- Which schedule has held last: one that was wrong for a moment may have left rows behind those that go on.
ALTER TABLE turns ADD COLUMN held INTEGER NOT NULL DEFAULT 0;
