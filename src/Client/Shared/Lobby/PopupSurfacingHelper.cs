namespace Duzu;

/// <summary>A screen that a promotion or link opens by its name, before any entry of the lobby.</summary>
public sealed record PromoScreen(string Name, Func<bool> IsThere, Action Open);

/// <summary>
/// Opens what promotions and links name: "/store/bundles" is a section of the store, "/store/bundles/royal" a bundle there, "/inventory/emoji" a kind of
/// things, "/voice_room/roomId-v-1234" a friend's room, "/piggy_bank" whatever the lobby's entry of that name opens.
/// </summary>
public static partial class PopupSurfacingHelper
{
    /// <summary>Opens what an address names; does nothing when there is no such place.</summary>
    public static void OnPromoUIActionTrigger(string url)
    {
        var place = url.ToLowerInvariant().Split('/');
        // A feature's name may stand behind the word "feature".
        var name = place.ElementAtOrDefault(1) == "feature" ? place.ElementAtOrDefault(2) : place.ElementAtOrDefault(1);
        switch (name)
        {
            case null or "": return;
            case "store" when place[^1] == "items": ActionShowStore.Create("looks", source: "promo").RunAction(); break;
            // The letters of a bundle's name count.
            case "store": ActionShowStore.Create(place.ElementAtOrDefault(2) ?? "", url.Split('/').ElementAtOrDefault(3) ?? "", "promo").RunAction(); break;
            case "inventory" when Enum.TryParse<InventoryCardType>(place[^1], true, out var kind): ActionShowInventoryPopup.Create(kind).RunAction(); break;
            case "play": ActionShowOnlineGamePopup.CreateOnline(GameType.NONE, RuleType.NONE).RunAction(); break;
            // The room is named by its host, whose letters count.
            case "voice_room" or "voiceroom" when place.Length > 2 && url.Split('/')[2] is { Length: > 0 } room:
                LinkRoutes.Follow(new Dictionary<string, string> { ["vc_url"] = room }); break;
            case "profile": ActionShowPlayerProfile.Create().RunAction(); break;
            default: RedirectToFeature(Plain(name), isTold: false); break;
        }
    }

    /// <param name="name">The name of an entry, or a part of it.</param>
    /// <param name="isTold">Whether the server has told all the events that are on.</param>
    private static void RedirectToFeature(string name, bool isTold)
    {
        var named = FeatureList.Rows<PromoScreen>().FirstOrDefault(screen => screen.Name == name);
        if (named != null && LobbyEntries.Ask(named.IsThere))
        {
            named.Open();
            return;
        }
        var entries = LobbyEntries.All.Where(entry => IsFor(name, Plain(entry.Name))).ToArray();
        if (entries.FirstOrDefault(entry => LobbyEntries.Ask(entry.IsThere)) is { } open) open.Press();
        else if (named == null && entries.Length == 0) return;
        else if (isTold) Toast.Show("NOT_ON_NOW");
        else Vantor.VantorController.Instance.WhenTold(() => RedirectToFeature(name, isTold: true));
    }

    /// <summary>
    /// Whether an entry is the one that is asked for, or says when that will be open: "quest_locked", "win_streak_soon", "daily_challenge_done".
    /// </summary>
    private static bool IsFor(string name, string entry) =>
        entry.StartsWith(name, StringComparison.Ordinal) && entry[name.Length..] is "" or "locked" or "soon" or "done";

    private static string Plain(string name) => name.Replace("_", "") switch { "event" => "quest", "streak" => "winstreak", var plain => plain };
}

public sealed class PopupSurfacingFeature : Feature
{
    private static void ShowStore(string section)
    {
        ActionShowStore.Create(section == "coins" ? "coins" : "cash", source: "link").RunAction();
        TW.StatsController.CountV2("click", 1, "store", section);
    }

    public override IEnumerable<object> Rows =>
    [
        new LinkRoute("ft", (section, _) => ShowStore(section)) { NeedsLobby = true, Order = 1 },
        new LinkRoute("promo", (place, _) => PopupSurfacingHelper.OnPromoUIActionTrigger(place)) { NeedsLobby = true, Order = 7 },
        new LinkRoute("event", (name, _) =>
        {
            if (name.StartsWith(FEATURE_URI.Vantor + "_", StringComparison.Ordinal)) Vantor.VantorController.Instance.HandleDeeplink(name);
            else PopupSurfacingHelper.OnPromoUIActionTrigger("/" + name);
        }) { NeedsLobby = true, Order = 8 },
    ];
}
