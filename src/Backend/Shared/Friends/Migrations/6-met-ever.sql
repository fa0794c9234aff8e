-- How many games it were on one day matters to nobody any more.
ALTER TABLE met DROP COLUMN day;
ALTER TABLE met DROP COLUMN today;
