using System.Numerics;

namespace Duzu;

// What the player was given last in this match: a gift's id, or nothing.
public partial class GamePlayer
{
    public string LastRecievedGift { get; set; } = "";
}

public sealed partial class Game
{
    /// <summary>Whether the player can give somebody something: the table takes gifts only from those who still play, and for them.</summary>
    public bool CanGiveTo(GamePlayer player) => GetMyPlayer() is { } me && me != player && me.IsActive() && player.IsActive();
    public IEnumerable<GamePlayer> GiftReceivers => SeatedPlayers.Where(CanGiveTo);

    /// <param name="giftId">The gift.</param>
    /// <param name="fromPid">Who gives it.</param>
    /// <param name="toPid">The player who gets it; empty for everybody else who still plays.</param>
    public void PlayGiftAnimation(string giftId, string fromPid, string toPid)
    {
        if (!GiftController.IsThere) return;
        foreach (var player in SeatedPlayers.Where(player => player.Pid != fromPid && (toPid.Length == 0 ? player.IsActive() : player.Pid == toPid)))
            ActionAnimateGift.Create(giftId, fromPid, player.Pid).RunAction();
    }
}

/// <summary>The gifts that are to be seen at the table. The server says when one is paid.</summary>
public sealed class GiftController : Component
{
    private const float Between = .5f;

    private readonly Dictionary<string, List<Gift>> spawnedGift_ = [];
    /// <summary>When another gift may set out for each player.</summary>
    private readonly Dictionary<string, double> next_ = [];
    private ComponentHolder holder_ = null!;

    public static bool IsThere => ExperimentController.Variant(ExperimentNames.DUZU_GIFTS) > 1;

    protected override void OnCreated()
    {
        holder_ = Object.GetComponentInParent<ComponentHolder>()!;
        foreach (var seat in holder_.PlayerController.playerComponents_) Views.Create<SeatGift>("Board/SeatGift", seat.Object);
    }

    protected override void OnEnabled() => GameController.Instance.Handle<RoomPlayerGiftPacket>(ProcessGiftReceivedPacket);

    private void ProcessGiftReceivedPacket(RoomPlayerGiftPacket packet)
    {
        if (!this.Exists() || GameController.Instance.Game is not { } game || packet.RoomId != game.RoomId
            || game.GetPlayerById(packet.FromUserId) is not { } from)
            return;
        from.UpdateCurrency(packet.CashInGame, packet.Gems);
        if (from.Index == game.MyIndex)
        {
            UserController.Instance.UpdatePlayerEconomy(packet.CashInGame, packet.Gems);
            holder_.InGameHudComponent.RefreshValues();
        }
        game.PlayGiftAnimation(packet.GiftId, packet.FromUserId, packet.ToUserId);
    }

    /// <summary>Lets gifts for one player come one after the other.</summary>
    /// <returns>Seconds until this one may set out.</returns>
    internal float TakeTurn(string pid)
    {
        var start = Math.Max(Clock.Time, next_.GetValueOrDefault(pid));
        next_[pid] = start + Between;
        return (float)(start - Clock.Time);
    }

    public void AddSpawnedGift(string pid, Gift gift)
    {
        if (!spawnedGift_.TryGetValue(pid, out var gifts)) spawnedGift_[pid] = gifts = [];
        gifts.Add(gift);
    }

    public void DestroyGift(string pid, Gift gift)
    {
        spawnedGift_.GetValueOrDefault(pid)?.Remove(gift);
        gift.Object.Destroy();
    }

    /// <summary>Ends the animation of the gift that a player has just got: another gift takes its place.</summary>
    public void ForceSwitchPreviousAnimation(string pid)
    {
        foreach (var gift in spawnedGift_.GetValueOrDefault(pid, []).Where(gift => gift.State == GiftState.ANIMATING).ToArray()) gift.ForceSwitchToIcon();
    }

    /// <summary>Forgets gifts of a table that the player has left.</summary>
    public void ClearGifts()
    {
        foreach (var gift in spawnedGift_.Values.SelectMany(gifts => gifts).ToArray()) gift.DestroyTheGift();
        next_.Clear();
    }
}

/// <summary>Lets one gift set out for one player. What comes from somebody silenced isn't seen.</summary>
public sealed class ActionAnimateGift : BoardAction
{
    private string giftId_ = "", fromPid_ = "", toPid_ = "";

    public static ActionAnimateGift Create(string giftId, string fromPid, string toPid) => new() { giftId_ = giftId, fromPid_ = fromPid, toPid_ = toPid };
    public override bool IsExecutable() => HasBoard;

    public override void Start()
    {
        if (AbuseController.Instance.IsSilenced(fromPid_)
            || ConfigurationController.Instance.GiftConfiguration.GiftList.GetValueOrDefault(giftId_) is not { } data)
            return;
        if (Game?.GetPlayerById(fromPid_) is not { } from || Game.GetPlayerById(toPid_) is not { } to || Seat(from.Index) is not { } giver
            || Seat(to.Index) is not { } receiver)
            return;
        var gifts = PersistentComponent!.GameSocialController.GiftController;
        gifts.Schedule(() =>
        {
            if (to.IsPlayerLeave()) return;
            var gift = Views.Create<Gift>("Board/FlyingGift", PersistentComponent.WorldCanvas);
            (gift.ToUI, gift.ToPid) = (receiver, toPid_);
            gifts.AddSpawnedGift(toPid_, gift);
            gift.Frame.Position = giver.ProfilePicComponent.Frame.Position;
            gift.StartAnimation(receiver.ProfilePicComponent, data);
        }, gifts.TakeTurn(toPid_));
    }
}

/// <summary>Opens the choice of gifts for the player at a seat, or closes it again.</summary>
public sealed class ActionShowGiftPopup : BoardAction
{
    private int toIndex_;

    public static ActionShowGiftPopup Create(int toIndex) => new() { toIndex_ = toIndex };

    public override void Start()
    {
        if (PersistentComponent.Exists() && Game?.GetPlayerByIndex(toIndex_) is { } player)
            PersistentComponent.GameSocialController.Object.GetComponentInChildren<GiftPopup>(true)!.Init(Game.GiftPriceList, player.Pid);
    }
}

/// <summary>The button on a player's picture by which something can be given; what was given last stays to be seen on it.</summary>
public sealed class SeatGift : Component
{
    [Bound] private Button GiftTapArea = null!;
    [Bound] private Picture Last = null!;

    private PlayerComponent seat_ = null!;
    private string? shown_;

    private Frame Box => GiftTapArea.Frame;
    public Vector2 Place => Box.Position;

    protected override void OnCreated()
    {
        seat_ = Object.GetComponentInParent<PlayerComponent>()!;
        var fromMiddle = seat_.Frame.Width / 2 - 32;
        Box.AnchoredPosition = new(seat_.Frame.AnchorMin.X > .5f ? fromMiddle : -fromMiddle, 74);
    }

    protected override void OnFrame()
    {
        var games = GameController.Instance;
        var player = games.Game is { IsOfflineGame: false, IsGameOver: false } game && game.IsActive() ? game.GetPlayerByIndex(seat_.Index) : null;
        // What was thrown doesn't stay.
        var gift = player?.LastRecievedGift is { } last
            && ConfigurationController.Instance.GiftConfiguration.GiftList.GetValueOrDefault(last)?.StayInGift == true
            ? last
            : "";
        GiftTapArea.Interactable = player != null && games.Game!.CanGiveTo(player);
        Box.Object.SetActive(gift.Length > 0 || GiftTapArea.Interactable && GiftController.IsThere && games.LeaveLesson == null);
        if (gift == shown_) return;
        shown_ = gift;
        if (gift.Length == 0)
        {
            Last.Art = "Art/gift";
            return;
        }
        ItemArt.Show(Last, "gift", gift);
        Box.PunchScale(new(.3f), .4f);
    }

    public void ShowGiftPopup()
    {
        if (GameController.Instance.Game?.GetPlayerByIndex(seat_.Index) is not { } player) return;
        if (DuzuCache.GiftEnabled)
        {
            TW.StatsController.CountV2("button", 1, "gift_icon_main", player.Pid);
            ActionShowGiftPopup.Create(seat_.Index).RunAction();
            return;
        }
        TW.StatsController.CountV2("button", 1, "gift_icon_main", player.Pid, "inactive");
        ActionShowGenericPopup.Create("GIFTS_DISABLE_TOKEN", "FEATURE_DISABLE_TOKEN", () => TW.StatsController.CountV2("popup", 1, "gift_disabled", "hide"),
            primaryButtonText: "PRIVACY_OKAY", showClose: true,
            bodyArgs: new() { ["FEATURE"] = LanguageManager.Instance.GetText("GIFTS_TEXT_TOKEN") }).RunAction();
        TW.StatsController.CountV2("popup", 1, "gift_disabled", "show");
    }
}

public sealed class TableGiftsFeature : Feature
{
    public override IEnumerable<object> Rows => [giftButton_];

    /// <summary>The button on the profiles of players at the same table.</summary>
    private static readonly ProfileButton giftButton_ = new()
    {
        Name = "gift", Order = 1, Token = _ => "GIFT_GIVE",
        IsThere = pid => GiftController.IsThere && DuzuCache.GiftEnabled && SceneController.Instance.isGameScene()
            && GameController.Instance.Game is { IsOfflineGame: false, IsGameOver: false } game && game.IsActive()
            && game.GiftReceivers.Any(player => player.Pid == pid),
        Press = (person, _) =>
        {
            PopupController.Instance.HidePopup(POPUPS.PLAYER_PROFILE_POPUP);
            if (GameController.Instance.Game?.GetPlayerById(person.pid) is { } player
                && ActionController.Instance.componentHolder_?.PlayerController.GetPlayerComponent(player.Index) is { } seat)
                seat.Object.GetComponentInChildren<SeatGift>(true)!.ShowGiftPopup();
        },
    };
}
