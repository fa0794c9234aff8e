-- Whoever hasn't opened the gift of a campaign yet reads what all links say.
UPDATE letters SET letter = replace(replace(letter, 'LETTER_CAMPAIGN_TITLE', 'LETTER_LINK_TITLE'), 'LETTER_CAMPAIGN_TEXT', 'LETTER_LINK_TEXT')
  WHERE letter LIKE '%LETTER_CAMPAIGN_%';
