-- What costs coins or cash, or is free, is the same for everybody now. Seasons, quests and events keep their versions elsewhere.
DELETE FROM told WHERE name NOT IN ('achievements', 'adsMilestone', 'bundles', 'chests', 'diceJackpot', 'diceJackpot.experiments', 'ladders', 'luckySpinner',
  'noAds', 'piggyBank', 'seasons', 'shop', 'subscriptions', 'versions', 'voice');
