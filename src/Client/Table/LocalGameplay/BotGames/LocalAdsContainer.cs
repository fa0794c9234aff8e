namespace Duzu;

/// <summary>
/// Lets the player set their next roll against the computer for a clip: to a six, or to the value that they choose. A clip that is closed early isn't counted.
/// </summary>
public sealed class LocalAdsContainer : Component
{
    private const float Beat = .5f, BubbleTime = 3;
    private const string Clips = AdsController.RewardedPlacements.BOT;

    [Bound] private Button AdsButton = null!, RollBtn = null!;
    [Bound] private ReddotNotif Notif = null!;
    [Bound] private SceneObject BubbleLayer = null!, Chooser = null!;
    [Bound] private Label ToasterText = null!;
    [Bound] private Grid Dice = null!;
    [Bound] private Toggle[] DiceBtn = [];

    private ComponentHolder table_ = null!;
    private Game? game_;
    private int count;

    private static GameController Games => GameController.Instance;
    private static int Variant => ExperimentController.Variant(ExperimentNames.DUZU_ADS_BOT);
    private static int CountOfGame => Variant switch { 2 or 5 => 2, 4 or 7 => 6, _ => 4 };
    /// <summary>Whether a question takes the place of the clip.</summary>
    private static bool isQuizAd => ExperimentController.Variant(ExperimentNames.DUZU_ALTERNATIVE_ADS_BOT_GAMES_V1) == 2;
    internal static string Tag => isQuizAd ? AdsController.QuizTag : "";
    private static bool BringsSix => Variant is 2 or 3 or 4 && !isQuizAd;

    protected override void OnStarted()
    {
        table_ = Object.GetComponentInParent<ComponentHolder>()!;
        foreach (var die in DiceBtn) die.Changed += _ => UpdateDiceSelection();
        Follow(Stage.Reshaped, PlaceChooser);
        Schedule(Refresh, Beat, Beat);
    }

    private void Refresh()
    {
        // Somebody's first game is nothing but the game.
        var isHere = Games.Game is { IsOfflineGame: true, IsGameOver: false } && Games.IsComputerMode() && DuzuCache.BotGamesPlayed > 0;
        AdsButton.Object.SetActive(isHere);
        if (!isHere) Chooser.SetActive(false);
        else if (game_ != Games.Game) (game_, count) = (Games.Game, CountOfGame);
        OnAdsAvailabilityChange();
        if (isHere) Place();
        UpdateDiceSelection();
    }

    private void OnAdsAvailabilityChange()
    {
        Notif.UpdateNum(count);
        AdsButton.Interactable = true;
        AdsButton.GetComponent<Looks>()!.Set("empty", count < 1 || !(isQuizAd || AdsController.IsRewardedVideoAvailable(Clips)));
    }

    /// <summary>Whether the next roll may be a six: the room spares players the one that would lose them the turn.</summary>
    private static bool CanBeSix => !LocalGameServer.Instance.IsSparedSixes(Games.GetMyPlayer()?.Pid ?? "");

    /// <summary>Whether the last roll still waits for its pawn.</summary>
    private static bool HasToMove => Games.GetMyPlayer() is { IsInDiceRoll: false };

    /// <summary>Lets the chosen roll be ordered in the player's own turn; when time has run out meanwhile, it is kept for the next one.</summary>
    private void UpdateDiceSelection()
    {
        DiceBtn[^1].Interactable = CanBeSix;
        RollBtn.Interactable = selectedRoll_ > 0 && DiceBtn[selectedRoll_ - 1].Interactable && Games.IsMyTurn() && !HasToMove;
    }

    /// <summary>Puts the button in the place of the chat, as nobody chats with the computer, or across the board in a broad window.</summary>
    private void Place()
    {
        const float beside = 84;
        var (advice, board) = (table_.InGameHudComponent.Layout.Advice, table_.boardComponent.Frame.WorldBounds);
        var isBroad = advice.WorldBounds.Right < board.X;
        AdsButton.Frame.Position = isBroad ? new(board.Right + 2 * beside, advice.Position.Y) : new(advice.WorldBounds.X - beside, advice.Position.Y);
        BubbleLayer.Frame.Position = AdsButton.Frame.Position + new System.Numerics.Vector2(0, 150);
    }

    internal static void Count(string counter, int count, string kingdom, string phylum = "", string class_ = "") =>
        TW.StatsController.CountV2(counter, count, kingdom, phylum, class_, "bot_gameplay_BotGameAdReward", Games.Game?.InstanceId ?? "");

    private void OnAdsButtonClicked()
    {
        Count("button", 1, "ad", "", $"{count}");
        SoundManager.Instance.PlayClickSound();
        if (count < 1) ShowToaster("ZERO_ADS");
        else if (NetworkController.Instance.GetNetworkReachability() == Reachability.NotReachable) ShowToaster("NO_INTERNET");
        else if (Chooser.ActiveSelf) return;
        else if (isQuizAd) ShowWatchAdsPopUp();
        else if (!Games.IsMyTurn()) ShowToaster("DICE_TURN");
        else if (HasToMove) ShowToaster("CHOOSE_PAWN_TOKEN");
        else if (!AdsController.IsRewardedVideoAvailable(Clips)) ShowToaster("NO_ADS");
        else if (DuzuCache.BotAdsFtueShown > 0) ShowWatchAdsPopUp();
        else TriggerAd();
    }

    private void ShowWatchAdsPopUp() =>
        LocalAdsIntroPopup.Show(count, BringsSix ? "GET_6" : "CHOOSE_ROLL", isQuizAd ? "BOT_ROLL_QUIZ" : BringsSix ? "WATCH_AD_6" : "WATCH_AD_ROLL", TriggerAd);

    private void ShowToaster(string token)
    {
        ToasterText.UpdateTokenAndRefresh(token);
        BubbleLayer.SetActive(true);
        Cancel(nameof(DisableToaster));
        Schedule(DisableToaster, BubbleTime);
    }

    private void DisableToaster() => BubbleLayer.SetActive(false);

    private void TriggerAd() => AdsController.Instance.ShowRewardedVideo(Clips, OnAdsReward, isQuiz: isQuizAd);

    private void OnAdsReward()
    {
        if (game_ != Games.Game || !this.Exists()) return;
        count--;
        OnAdsAvailabilityChange();
        if (BringsSix && CanBeSix) LocalAdsCongratsPopup.Show(() => Roll(6));
        else Choose();
    }

    private void Choose()
    {
        Count("popup", 1, "open", "ad_choose_roll_popup", Tag);
        foreach (var die in DiceBtn) die.IsOn = false;
        UpdateDiceSelection();
        Chooser.SetActive(true);
        PlaceChooser();
    }

    private void PlaceChooser()
    {
        if (Chooser.ActiveSelf) Dice.Columns = table_.InGameHudComponent.Layout.PlaceAtOwnSeat(Chooser.Frame) ? 3 : 6;
    }

    private int selectedRoll_ => Array.FindIndex(DiceBtn, die => die.IsOn) + 1;

    private void OnRollClicked()
    {
        // The turn may have gone on since.
        UpdateDiceSelection();
        if (!RollBtn.Interactable) return;
        Count("button", 1, "ad_choose_roll_popup", $"{selectedRoll_}", Tag);
        Chooser.SetActive(false);
        Roll(selectedRoll_);
    }

    /// <summary>Orders the next roll of the room on this device; no other room obeys.</summary>
    private void Roll(int value)
    {
        if (Games.Game is not { IsOfflineGame: true }) return;
        Games.OnDebugDiceSelected(value, false);
        ActionTriggerDiceRoll.Create().RunAction();
    }
}

/// <summary>Rolls the player's own die, as if it had been tapped.</summary>
public sealed class ActionTriggerDiceRoll : BoardAction
{
    public static ActionTriggerDiceRoll Create() => new();
    public override void Start() => Seat(MyIndex)?.DiceRef.RollDice();
}

public static partial class ExperimentNames
{
    public const string DUZU_ADS_BOT = "duzu_ads_bot";
    public const string DUZU_ALTERNATIVE_ADS_BOT_GAMES_V1 = "duzu_alternative_ads_bot_games_v1";
}

public static partial class DuzuCache
{
    /// <summary>Above 0 while a popup asks the player before each clip for a roll.</summary>
    public static int BotAdsFtueShown { get => botAdsFtueShown_.Value; set => botAdsFtueShown_.Value = value; }
    private static readonly CacheValue<int> botAdsFtueShown_ = Number(PerPlayer("tw:t:botGamePopupPreference", wasShared: true), 1, When.Changed);
}
