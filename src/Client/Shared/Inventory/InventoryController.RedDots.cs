namespace Duzu;

/// <summary>
/// A kind has a dot when something has come since the player last looked at it: more of their own, more that is complete, or more to choose
/// from.
/// </summary>
public sealed partial class InventoryController
{
    private static readonly InventoryCardType[] alwaysNew_ = [InventoryCardType.BOARD, InventoryCardType.BOOSTER, InventoryCardType.PAWN];

    /// <summary>
    /// The state of a kind as a short text: how many things the player has, how many there are, and in which order. A dot tells that it has changed. Empty
    /// for trails, which have no dot, and until the player is signed in.
    /// </summary>
    private string ReInitRedDotString(InventoryCardType type)
    {
        var (kind, offered) = (GetTypeString(type), GetOrder(type).Count());
        var (owned, ordering) = (Inventory.GetValueOrDefault(kind)?.Count ?? 0, InventoryOrdering.GetValueOrDefault(kind, ""));
        return type switch
        {
            InventoryCardType.BOOSTER => BoosterController.Instance.GetBoostersForUser() is { Length: > 0 } all ? $"{all.Length}" : "",
            // Until the player is signed in nobody knows what they own.
            _ when offered == 0 || Inventory.Count == 0 => "",
            InventoryCardType.DICE or InventoryCardType.FRAME => $"{owned}_{FragmentComplete(type)}_{offered}_{ordering}",
            InventoryCardType.EMOJIPACK => $"{Inventory.GetValueOrDefault(EMOJISTRING)?.Count ?? 0}_{offered}_{ordering}",
            InventoryCardType.BOARD => $"{owned}_{offered}_{ordering}",
            InventoryCardType.PAWN => $"{owned}_{offered}",
            _ => "",
        };
    }

    /// <summary>How many things can be put together now.</summary>
    private int FragmentComplete(InventoryCardType type) =>
        FragmentProgress.GetValueOrDefault(GetTypeString(type), []).Keys.Count(id =>
            GetInventoryCardInfo(type, id) is { state: InventoryCardState.FRAGMENTS_COMPLETE });

    private string LtvSignature(InventoryCardType type) =>
        type is InventoryCardType.DICE or InventoryCardType.FRAME && GetLtvRentCard(type) is { } card ? card.Item.viewName : "";

    private static string KeyOf(InventoryCardType type) => type switch
    {
        InventoryCardType.EMOJIPACK => "tw:t:emoji_inventory",
        InventoryCardType.BOOSTER => "tw:t:booster_inventory",
        InventoryCardType.PAWN => "tw:t:pawn_inventory_",
        _ => $"tw:t:{GetTypeString(type)}_inventory",
    } + DuzuCache.Pid;

    private static string LtvKeyOf(InventoryCardType type) => $"tw:t:{GetTypeString(type)}_rent{DuzuCache.Pid}";

    private static bool Differs(string key, string now, bool isNewAtFirst)
    {
        var stored = DuzuCacheReaderWriter.Instance.GetStringFromCache(key, "");
        return now.Length > 0 && now != stored && (stored.Length > 0 || isNewAtFirst);
    }

    /// <summary>
    /// Returns the state of a kind, as text, and stores it when it's no news: at the first look, unless the kind is in <see cref="alwaysNew_"/>, and when
    /// things have only become fewer, as after a loan.
    /// </summary>
    private string CheckAndCalculateRedDot(InventoryCardType type)
    {
        var (now, stored) = (ReInitRedDotString(type), DuzuCacheReaderWriter.Instance.GetStringFromCache(KeyOf(type), ""));
        if (now.Length > 0 && (stored.Length == 0 ? !alwaysNew_.Contains(type) : HasShrunk(stored, now))) ResetRedDot(type);
        return now;
    }

    private static bool HasShrunk(string stored, string now) => now != stored && stored.Split('_').Zip(now.Split('_'))
        .All(part => part.First == part.Second || int.TryParse(part.First, out var before) && int.TryParse(part.Second, out var left) && left < before);

    public bool canShowRedDot(InventoryCardType type)
    {
        var now = CheckAndCalculateRedDot(type);
        return Differs(KeyOf(type), now, alwaysNew_.Contains(type)) || Differs(LtvKeyOf(type), LtvSignature(type), isNewAtFirst: false);
    }

    private static readonly InventoryCardType[] toldInLobby_ =
        [InventoryCardType.DICE, InventoryCardType.FRAME, InventoryCardType.EMOJIPACK, InventoryCardType.BOARD, InventoryCardType.BOOSTER];

    /// <summary>Whether the inventory's button in the lobby has a dot: a kind has news that came after the player last left the inventory.</summary>
    public bool canShowInventoryRedDot() =>
        Array.Exists(toldInLobby_, type => canShowRedDot(type) && Differs(LeftKeyOf(type), StateOf(type), isNewAtFirst: true));

    /// <summary>Notes that the player leaves the inventory.</summary>
    internal void Leave()
    {
        foreach (var type in toldInLobby_) Save(LeftKeyOf(type), StateOf(type));
    }

    private string StateOf(InventoryCardType type) => ReInitRedDotString(type) + LtvSignature(type);
    private static string LeftKeyOf(InventoryCardType type) => $"tw:t:{type}_left{DuzuCache.Pid}";

    /// <summary>Whether another thing is lent for clips than when the player last looked.</summary>
    private bool canShowRentToolTip(InventoryCardType type) => Differs(LtvKeyOf(type), LtvSignature(type), isNewAtFirst: true);

    /// <summary>
    /// What the lobby says of a die or frame that is newly lent for clips; null when there is none, or when the lobby tells of the store's gifts first.
    /// </summary>
    internal LobbyNews? RentToolTip()
    {
        if (!UserController.Instance.ExtendedUserDataFetchComplete || StoreController.Instance.DailyStoreRewardLobbyToolTip) return null;
        foreach (var type in new[] { InventoryCardType.DICE, InventoryCardType.FRAME })
            if (canShowRentToolTip(type) && GetLtvRentCard(type) is { } card)
                return new($"ltv_{card.Kind}_{card.Item.viewName}", GetLtvAdsDescription(type))
                {
                    Args = GetLtvArguments(card, LoanForClips(card)!), Picture = Art.Pictures.Named(card.Picture) ?? "",
                    OnSliderButtonClick = ActionShowInventoryPopup.Create(type, InventoryAssetCategory.SPECIAL).RunAction,
                };
        return null;
    }

    internal void FireRedDotStats()
    {
        TW.StatsController.CountV2("debug", 1, "red_dot_shown", $"{canShowInventoryRedDot()}");
        if (canShowRedDot(InventoryCardType.BOARD)) TW.StatsController.CountV2("debug", 1, "red_dot_shown", "board");
    }

    /// <summary>Notes that the player sees the things of this kind.</summary>
    public void ResetRedDotState(InventoryCardType type)
    {
        ResetRedDot(type);
        ResetLtvRedDot();
    }

    private void ResetRedDot(InventoryCardType type) => Save(KeyOf(type), ReInitRedDotString(type));

    private void ResetLtvRedDot()
    {
        foreach (var lent in new[] { InventoryCardType.DICE, InventoryCardType.FRAME }) Save(LtvKeyOf(lent), LtvSignature(lent));
    }

    private static void Save(string key, string now)
    {
        if (now.Length > 0 && DuzuCacheReaderWriter.Instance.GetStringFromCache(key, "") != now) DuzuCacheReaderWriter.Instance.SaveStringToCache(key, now);
    }
}
