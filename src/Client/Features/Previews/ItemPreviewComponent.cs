namespace Duzu;

/// <summary>One kind of preview. It repeats itself until it's hidden; only its first round is heard.</summary>
public interface IItemPreview
{
    /// <param name="assetId">Of its kind.</param>
    /// <param name="level">From 1.</param>
    void Play(string assetId, int level);
}

/// <summary>
/// Shows a thing as it is in play, on a small table: the die rolls, the pawn captures, the trail is drawn. Each kind has its view,
/// which is made when it's first needed.
/// </summary>
public sealed class ItemPreviewComponent : Component, IPointerClick
{
    /// <summary>The views of all kinds.</summary>
    public static readonly string[] Kinds = ["Dice", "Pawn", "Trail", "Board", "Frame", "Emoji"];

    [Bound] private Canvas Scene = null!;
    [Bound] private SceneObject Coming = null!;
    [Bound] private Shape Ground = null!;

    private readonly Dictionary<string, SceneObject> players_ = [];
    private (InventoryCardType Type, string AssetId, int Level) shown_;
    private string ground_ = "";

    /// <summary>The player wants to see it once more.</summary>
    public event Action? Repeated;

    protected override void OnRectChanged()
    {
        if (Frame.Width > 0 && Frame.Height > 0) Scene.WorldUnits = Math.Min(Frame.Width / Scene.Frame.Width, Frame.Height / Scene.Frame.Height);
    }

    protected override void OnCreated() => OnRectChanged();
    protected override void OnDisabled() => Stop();

    /// <summary>What is shown already goes on.</summary>
    /// <param name="card">The thing.</param>
    /// <param name="level">What it looks like then; as the player has it unless given.</param>
    public void Play(InventoryCardInfo card, int level = 0)
    {
        var (type, assetId) = (card.type, card.assetId);
        if (level == 0) level = Math.Max(1, card.Level);
        if (shown_ == (type, assetId, level)) return;
        Stop();
        shown_ = (type, assetId, level);
        if (ground_.Length > 0) GetComponent<Looks>()!.Set(ground_, false);
        GetComponent<Looks>()!.Set(ground_ = card.rarity.ToLowerInvariant(), true);
        Ground.Material = InventoryViewUtils.GetMaterialForPopupBGBasedOnRarity(card.rarity);
        var view = type switch
        {
            InventoryCardType.DICE => "Dice",
            InventoryCardType.PAWN => "Pawn",
            InventoryCardType.TRAIL => "Trail",
            InventoryCardType.BOARD => "Board",
            InventoryCardType.FRAME => "Frame",
            _ => "Emoji",
        };
        if (!players_.TryGetValue(view, out var player)) players_[view] = player = Views.Create("Previews/" + view, Scene.Object);
        player.SetActive(true);
        var shown = shown_;
        Coming.SetActive(!ItemArt.Await(card.Kind, assetId, level, this, () =>
        {
            if (shown != shown_) return;
            Stop();
            Play(card, level);
        }));
        player.GetComponent<IItemPreview>()!.Play(assetId, level);
    }

    public void Stop()
    {
        shown_ = default;
        Coming.SetActive(false);
        foreach (var player in players_.Values) player.SetActive(false);
    }

    public void OnPointerClick(Touch touch) => Repeat();

    /// <summary>Once more, with sound.</summary>
    private void Repeat()
    {
        foreach (var player in players_.Values)
            if (player.ActiveSelf) player.GetComponent<IItemPreview>()!.Play(shown_.AssetId, shown_.Level);
        Repeated?.Invoke();
    }
}
