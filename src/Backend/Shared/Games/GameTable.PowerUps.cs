namespace Duzu.Backend.Games;

// What players pay for to change their rolls. Each is paid first, then rolled, and everybody is told.
public sealed partial class GameTable
{
    private const int TakesRerolls = 2, GamesBeforeHints = 3;

    internal PowerUpSettings PowerUps => server_.PowerUps;

    /// <summary>The perks of everybody who plays, also of whoever has left.</summary>
    private readonly Dictionary<string, Perks> perks_ = [];

    internal Perks PerksOf(string pid) => perks_.GetValueOrDefault(pid) ?? new([]);

    /// <summary>The price of the player's next power-up, or of a later one; 0 when there is none.</summary>
    internal int PriceOf(LocalGamePlayer player, int later = 0) =>
        player.PowerupCount > later ? PerksOf(player.Pid).PowerUpPrices[^(player.PowerupCount - later)] : 0;

    private void PreparePerks(Guest guest)
    {
        var perks = perks_[guest.Player.Pid] = new(Kind.IsTutorial ? [] : PowerUps.Prices);
        if (!Kind.IsTutorial)
        {
            server_.Features.Tell(feature => feature.OnGameStarts(guest.Player.Pid, perks));
            perks.ArePowerUpsFree = server_.Features.HasFreePowerUps(guest.Player.Pid);
        }
        perks.HasGift = !perks.ArePowerUpsFree && perks.FreePowerUps.Count == 0 && perks.PowerUpPrices is [> 0, ..]
            && guest.Player.GamesPlayed >= GamesBeforeHints && guest.Player.GamesPlayed % PowerUps.GiftEvery == 0;
        if (perks.HasGift) perks.PowerUpPrices = [0, .. perks.PowerUpPrices];
        // What is taught costs nothing: nobody is sold anything while their turn runs.
        else if (IsTaught(guest) && perks.PowerUpPrices is [> 0, .. var others]) perks.PowerUpPrices = [0, .. others];
        perks.Settle();
        guest.Seat.PowerupCount = perks.PowerUpPrices.Length;
        // Newcomers learn to roll first.
        guest.PowerUpHints = guest.Player.GamesPlayed < GamesBeforeHints ? 0 : PowerUps.Hints;
    }

    private bool IsTaught(Guest guest) => guest.Player.GamesPlayed >= GamesBeforeHints && guest.Player.GamesPlayed < GamesBeforeHints + PowerUps.Lessons;

    /// <summary>Reads the player's purse and perks anew: cash that they have bought, or a time in which power-ups are free, counts at once.</summary>
    private void RenewPerks(Guest guest)
    {
        if (!room_.IsActive() || Kind.IsTutorial) return;
        guest.Player = server_.Players.Find(guest.Player.Pid)!;
        FreePowerUps(guest);
        messenger_.SendPrices(guest.Seat);
    }

    private void FreePowerUps(Guest guest)
    {
        var perks = PerksOf(guest.Player.Pid);
        if (!room_.IsActive() || Kind.IsTutorial || guest.Place.IsDecided || perks.ArePowerUpsFree
            || !server_.Features.HasFreePowerUps(guest.Player.Pid))
            return;
        perks.ArePowerUpsFree = true;
        perks.Settle();
    }

    /// <summary>Reads the player's purse anew after a purchase: the money can be spent at the table.</summary>
    private void TakePurchase(Guest guest)
    {
        guest.Player = server_.Players.Find(guest.Player.Pid)!;
        messenger_.SendPurse(guest.Seat, guest.Player);
    }

    private bool HasPowerUp(Guest guest, Powers power) => PowerUps.Levels.TryGetValue(power.Id(), out var level) && guest.Player.Level >= level;

    /// <summary>
    /// Uses up one of the player's hints, and returns the power-up that would help with the next roll. Null when none would, when they can't pay for
    /// it, or when they have used one in this game.
    /// </summary>
    internal PowerUpAdvice? TakeHint(LocalGamePlayer player)
    {
        if (!guests_.TryGetValue(player.Pid, out var guest) || guest.PowerUpHints == 0 || player.PowerupCount < PerksOf(player.Pid).PowerUpPrices.Length
            || player.PowerupCount == 0 || guest.Player.Cash < PriceOf(player))
            return null;
        if (room_.Advise(player) is not { } hint || !HasPowerUp(guest, hint.Power)) return null;
        guest.PowerUpHints--;
        return hint;
    }

    /// <summary>
    /// The power-up of which the client reminds a player now and then, who could use one and hasn't in this game: the one that takes them furthest.
    /// </summary>
    internal Powers Recommend(LocalGamePlayer player) =>
        guests_.TryGetValue(player.Pid, out var guest) && guest.Player.GamesPlayed >= GamesBeforeHints && player.PowerupCount > 0
            && player.PowerupCount == PerksOf(player.Pid).PowerUpPrices.Length
        && guest.Player.Cash >= PriceOf(player) && player.NumberOfActivePawns > 0 && HasPowerUp(guest, Powers.HIGH) ? Powers.HIGH : Powers.NONE;

    /// <summary>
    /// How a hint leads the player. In their first games with power-ups the first hint of a game is a lesson; with the others the tray opens by itself.
    /// </summary>
    internal (bool IsLesson, bool OpensTray) LessonOf(LocalGamePlayer player)
    {
        if (!guests_.TryGetValue(player.Pid, out var guest) || !IsTaught(guest)) return default;
        var isFirst = guest.PowerUpHints == PowerUps.Hints - 1;
        return (isFirst, !isFirst);
    }

    /// <summary>Takes the price of a power-up. Whoever can't pay rolls as always.</summary>
    private bool Buy(Guest guest, string what)
    {
        if (guest.Seat.PowerupCount == 0 || !server_.Bets.Pay(Instance, guest.Player.Pid, what, PriceOf(guest.Seat))) return false;
        PerksOf(guest.Player.Pid).Use(PerksOf(guest.Player.Pid).PowerUpPrices.Length - guest.Seat.PowerupCount);
        guest.Seat.PowerupCount--;
        guest.Player = server_.Players.Find(guest.Player.Pid)!;
        return true;
    }

    /// <summary>
    /// Decides whether a roll can be taken back. That is settled before it's made: the player's device may be told the value of the re-roll ahead.
    /// </summary>
    internal void OfferReroll(LocalGamePlayer player) => player.RerollEnabled =
        !player.AutoPlay && guests_.TryGetValue(player.Pid, out var guest) && guest.WantsRerolls && guest.Player.Level >= PowerUps.RerollLevel
            && guest.Player.Cash >= PriceOf(player);

    private void OfferDice(Guest guest)
    {
        if (!IsTurnOf(guest, GameStateEnum.WAITING_FOR_ROLL_ACTION)) return;
        TakeOver(guest);
        if (guest.Seat.OfferedDice.Count == 0 && HasPowerUp(guest, Powers.MULTIROLL1) && Buy(guest, "power-up two dice")) room_.OfferDice(guest.Seat);
        messenger_.SendOfferedDice(guest.Seat);
    }

    private void RollAgain(Guest guest)
    {
        if (IsTurnOf(guest, GameStateEnum.WAITING_FOR_ROLL_TIMEOUT_PACKET) && Buy(guest, "re-roll")) room_.ProcessMessage(guest.Player.Pid, new RerollAction());
    }

    private void ChooseRerolls(Guest guest, bool wanted)
    {
        guest.WantsRerolls = wanted;
        messenger_.SendPreferences(guest.Seat, wanted);
    }
}
