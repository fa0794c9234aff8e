-- How many of their games the two have played on the last day on which they met; days are counted since 1970.
ALTER TABLE met ADD COLUMN day INTEGER NOT NULL DEFAULT 0;
ALTER TABLE met ADD COLUMN today INTEGER NOT NULL DEFAULT 0;
