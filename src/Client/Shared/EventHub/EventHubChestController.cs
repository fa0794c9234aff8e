namespace Duzu;

/// <summary>A free chest that lives in the event hub. Each time the server says when the next one can be opened.</summary>
public sealed class EventHubChestController : AbstractController<EventHubChestController>
{
    internal const string Name = "event_hub_chest";
    private const string _themeName = "EVENTHUB_CHEST";

    /// <summary>When the next chest can be opened, by the clock of this device; null until the server has answered.</summary>
    private long? _eventHubChestEndTimestamp;

    private long SecondsLeft => Math.Max(0, (_eventHubChestEndTimestamp ?? 0) - Utils.SecondsNow());

    private bool IsEligibleForEventHubChest() =>
        _eventHubChestEndTimestamp != null && EventHubController.HasHub
            && ExperimentController.Variant(ExperimentNames.DUZU_EVENTHUB_CHEST) > 1;
    public bool CanShowRedDot() => IsEligibleForEventHubChest() && SecondsLeft == 0;

    /// <summary>Stores when the next chest can be opened, as a login says it; a chest for which the server names no time can be opened at once.</summary>
    public void OnUserLogin(JSONNode data) => _eventHubChestEndTimestamp =
        data.IsObject ? ByThisClock(Records.Read<EventHubChestLoginData>(data).LoginData.nextClaimAt) : _eventHubChestEndTimestamp ?? 0;

    private static long ByThisClock(long moment) => Utils.SecondsNow() + UserController.Instance.SecondsUntil(moment);

    internal static LobbyEntry Entry => new()
    {
        Name = Name, Place = LobbyPlace.Hub, FeatureSprite = "Art/chest-teal", TitleText = _themeName, Colour = "berry", Priority = 100,
        IsThere = () => Instance.IsEligibleForEventHubChest(), Badge = () => Instance.CanShowRedDot() ? 1 : 0, SecondsLeft = () => Instance.SecondsLeft,
        News = () => Instance.CanShowRedDot() ? new($"{Name} {Utils.Today()}", "EVENTHUB_CHEST_READY") : null,
        OnCardClick = () => Instance.OnLobbyButtonClick(),
    };

    private void OnLobbyButtonClick()
    {
        if (CanShowRedDot()) Log.Watch(CollectEventHubChest());
        else Toast.Show("COLLECTED_ALREADY");
    }

    private async Task CollectEventHubChest()
    {
        if (PopupController.Instance.GetPopup(POPUPS.EVENT_HUB_POPUP, true)?.GetComponentsInChildren<LobbyCard>(false)
            .FirstOrDefault(card => card.Entry.Name == Name)?.GetComponent<Button>() is not { } button)
        {
            // A bubble or a link has led here: it's opened where it stands.
            EventHubController.ShowEventHub();
            return;
        }
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_OPEN_EPIC, SOUNDPOOL.COMMON);
        var shown = GrantedRewardsPopup.With(POPUPS.GENERIC_REWARD_POPUP,
            () => new(_themeName, "EVENTHUB_CHEST_NEXT", new() { ["TIME"] = Utils.FormatOneTime(SecondsLeft) }));
        if (await Claim.Take<EventHubChestReward>(button, "/user/eventHubChest", closes: false, more: new() { ShownBy = shown }) is { } claim)
            InitiateActionsAfterRewardCollect(claim);
    }

    private void InitiateActionsAfterRewardCollect(EventHubChestReward claim) => _eventHubChestEndTimestamp = ByThisClock(claim.NextClaimAt);
}
