/*
 * Twice a second while enabled, works out which promos belong on the bet screen: at most one
 * running race event and at most one sale. RefreshBetPromo asks the popup and
 * BetSelectionUIController whether each kind may show, drops the kinds that found nothing and
 * hands the rest to the bound LobbyCards. Cards, click handlers and view stats are touched only
 * when Show returns true.
 */
namespace Duzu;

/// <summary>What is worth knowing before a bet: the race that games count for, and an offer for new players.</summary>
public sealed class BetScreenPromoView : Component
{
    private const float Beat = .5f;
    private const string Race = "race_event";

    /// <summary>
    /// The order is the priority: RefreshBetPromo takes the first entry whose IsThere holds, so a
    /// later pack shows only when the ones before it don't.
    /// </summary>
    private static readonly LobbyEntry[] sales_ =
    [
        new()
        {
            Name = "early_packs", Place = LobbyPlace.Offer, FeatureSprite = "Art/bag-coins", TitleText = "SPECIAL_OFFER_TOKEN", Colour = "berry",
            IsThere = () => EarlyPayerIapController.Instance is { canShowIAP: true } or { isEligibleForNewEppPacks: true },
            OnCardClick = ActionShowNewIAPPopup.Create("bet_screen_swipe", ignoreFrequency: true).RunAction,
        },
        LobbyEntries.Find("starter_pack"), LobbyEntries.Find("first_pack"),
    ];

    [Bound] private LobbyCards Promos = null!;
    private OnlineStartPopUp popup_ = null!;

    protected override void OnCreated() => popup_ = Object.GetComponentInParent<OnlineStartPopUp>()!;
    protected override void OnEnabled() => Schedule(RefreshBetPromo, 0, Beat);
    protected override void OnDisabled() => CancelAll();

    private void RefreshBetPromo()
    {
        LobbyEntry?[] promos =
        [
            // Friends come to a table for each other.
            !popup_.IsAgainstComputer && popup_.GetGameType() != GameType.TYPE_PRIVATE && BetSelectionUIController.Instance.CanShowEventPromo()
                ? LobbyEntries.Running(LobbyPlace.Event).FirstOrDefault(entry => entry.Name == Race)
                : null,
            !popup_.IsAgainstComputer && BetSelectionUIController.Instance.CanShowSalePromo()
                ? sales_.FirstOrDefault(sale => LobbyEntries.Ask(sale.IsThere))
                : null,
        ];
        List<LobbyEntry> shown = [.. promos.OfType<LobbyEntry>()];
        // A false result ends the pass here; otherwise the timer would count another view and add
        // another click handler at each beat.
        if (!Promos.Show(shown)) return;
        Promos.Object.SetActive(shown.Count > 0);
        for (var i = 0; i < shown.Count; i++)
        {
            if (shown[i].Place == LobbyPlace.Event)
            {
                // The handler runs after the loop, when i equals shown.Count, so it needs this
                // copy of the name and can't read shown[i] itself.
                var name = shown[i].Name;
                Promos.Objects[i].GetComponent<Button>()!.Clicked += () => TW.StatsController.CountV2("popup", 1, "bet_screen_swipe", "event", name, "click");
                TW.StatsController.CountV2("button_state", 1, "bet_screen_swipe", "event", name, "view");
            }
            else TW.StatsController.CountV2("button_state", 1, "bet_screen_swipe", "sale", "epp");
        }
    }
}
