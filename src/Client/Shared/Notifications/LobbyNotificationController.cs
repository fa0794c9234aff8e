namespace Duzu;

/// <summary>
/// Limits how many features show a number in the lobby at the same time. What has been earned ("green") and what the shop gives away ("red") each
/// have some places, and may use those that the other leaves free; all else waits for its turn. Features that the server doesn't list always show
/// their number. Dots without a number get the places that numbers leave.
/// </summary>
public sealed class LobbyNotificationController : AbstractController<LobbyNotificationController>
{
    /// <param name="Order">The most important first.</param>
    /// <param name="Most">How many may show at once; it may be more while the other colour leaves places free.</param>
    private sealed record Slots(List<DuzuFeature> Order, int Most)
    {
        public List<DuzuFeature> Holders { get; } = [];
        public List<DuzuFeature> Waiting { get; } = [];
        public bool HasRoom => Holders.Count < Most;

        public void Hold(DuzuFeature feature) => Move(feature, Waiting, Holders);
        public void RemoveLeastPriorityFeature() => Move(Holders[^1], Holders, Waiting);
        public bool IsAnyLowerPriorityFeatureActive(DuzuFeature feature) => Holders.Count > 0 && Order.IndexOf(feature) < Order.IndexOf(Holders[^1]);

        public void Wait(DuzuFeature feature)
        {
            if (!Waiting.Contains(feature)) Move(feature, Holders, Waiting);
        }

        private void Move(DuzuFeature feature, List<DuzuFeature> from, List<DuzuFeature> to)
        {
            from.Remove(feature);
            to.Add(feature);
            to.Sort((one, other) => Order.IndexOf(one).CompareTo(Order.IndexOf(other)));
        }
    }

    private Slots green_ = new([], 0), red_ = new([], 0);
    private int m_maxNotifAtOnce;
    /// <summary>Whether the server has sent the limits. Until then no dot shows, as there may be no place for it.</summary>
    private bool m_serverDataSet;
    private LobbyEntry[] dots_ = [];

    private bool IsMaxSlotsOccupied => green_.Holders.Count + red_.Holders.Count >= m_maxNotifAtOnce;

    public void Deserialize(JSONNode data)
    {
        List<DuzuFeature> Order(string key) =>
            [.. data[key].Texts().Select(name => Enum.TryParse<DuzuFeature>(name, out var feature) && Enum.IsDefined(feature) ? feature : (DuzuFeature?)null)
                .OfType<DuzuFeature>()];
        green_ = new(Order("priority_green"), data["maxNotifAtOnce_Green"].Int);
        red_ = new(Order("priority_red"), data["maxNotifAtOnce_Red"].Int);
        (m_maxNotifAtOnce, m_serverDataSet) = (data["maxNotifAtOnce"].Int, true);
    }

    /// <summary>Asks every feature whether it has something for the player.</summary>
    /// <param name="shown">The entries that stand in the lobby itself; all others have their marks in their lists.</param>
    public void Refresh(LobbyEntry[] shown)
    {
        foreach (var entry in LobbyEntries.All)
            if (entry.Feature is { } feature) UpdateFeatureSlot(feature, shown.Contains(entry) && LobbyEntries.Ask(entry.Badge) > 0);
        var room = m_maxNotifAtOnce - green_.Holders.Count - red_.Holders.Count;
        dots_ = [.. shown.Where(entry => entry != EventHubFeature.Hub && LobbyEntries.Ask(entry.Badge) == 0 && LobbyEntries.Ask(entry.CanShowRedDot))
            .Take(Math.Max(0, room))];
    }

    /// <summary>
    /// Whether an entry may show its dot. Without a limit each may, and "All events", which stands for all entries without a tile, always may.
    /// </summary>
    public bool HasDot(LobbyEntry entry) =>
        entry == EventHubFeature.Hub || m_serverDataSet && (m_maxNotifAtOnce == 0 || dots_.Contains(entry));

    public void UpdateFeatureSlot(DuzuFeature feature, bool add)
    {
        var isGreen = green_.Order.Contains(feature);
        if (!isGreen && !red_.Order.Contains(feature)) return;
        var (own, other) = isGreen ? (green_, red_) : (red_, green_);
        if (add) Add(feature, own, other);
        else Remove(feature, own, other);
    }

    public bool IsFeatureActive(DuzuFeature feature) =>
        green_.Holders.Contains(feature) || red_.Holders.Contains(feature) || !green_.Order.Contains(feature) && !red_.Order.Contains(feature);

    private void Add(DuzuFeature feature, Slots own, Slots other)
    {
        if (own.Holders.Contains(feature)) return;
        if (!IsMaxSlotsOccupied && (own.HasRoom || other.HasRoom)) own.Hold(feature);
        else if (own.HasRoom && other.Holders.Count > other.Most)
        {
            other.RemoveLeastPriorityFeature();
            own.Hold(feature);
        }
        else if (own.IsAnyLowerPriorityFeatureActive(feature))
        {
            own.RemoveLeastPriorityFeature();
            own.Hold(feature);
        }
        else own.Wait(feature);
    }

    private static void Remove(DuzuFeature feature, Slots own, Slots other)
    {
        own.Waiting.Remove(feature);
        if (!own.Holders.Remove(feature)) return;
        if (own.Waiting.Count > 0) own.Hold(own.Waiting[0]);
        else if (other.Waiting.Count > 0) other.Hold(other.Waiting[0]);
    }
}

public sealed class LobbyMarksFeature : Feature
{
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => LobbyNotificationController.Instance.Deserialize(answer.dataNode["lobbyNotif"]);
}
