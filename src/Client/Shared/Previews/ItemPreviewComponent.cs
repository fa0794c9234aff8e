namespace Duzu;

/// <summary>One kind of preview. It repeats itself until it's hidden or the player has gone; only its first round is heard.</summary>
public interface IItemPreview
{
    /// <param name="request">The thing, with a level from 1.</param>
    /// <param name="disableSound">Whether it's silent, as the player hasn't asked for it.</param>
    /// <param name="onPreviewFinish">Called after each round.</param>
    void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish);
}

/// <summary>What a preview shows.</summary>
/// <param name="ItemType">As rewards name it: "dice", "emojiPack", "chest".</param>
/// <param name="AssetId">The thing's id within its kind.</param>
/// <param name="Level">The thing's level, by which its looks change; 0 for the one that the player has.</param>
/// <param name="StaticSprite">The picture of a reward that can't be seen in play.</param>
/// <param name="IsAnimated">Whether dice and pawns are in play at once. Otherwise they wait until the player wants to see it.</param>
public readonly record struct ItemPreviewRequest(string ItemType, string AssetId, int Level = 0, string StaticSprite = "", bool IsAnimated = true);

/// <summary>
/// Shows a thing as it is in play, on a small table: the die rolls, the pawn captures, the trail is drawn. Each kind has its view,
/// which is made when it's first needed.
/// </summary>
public sealed class ItemPreviewComponent : Component, IPointerClick
{
    /// <summary>The views of all kinds.</summary>
    public static readonly string[] Kinds = ["Dice", "Pawn", "PawnKill", "Trail", "Board", "Frame", "Emoji"];

    /// <summary>Seconds after which a picture counts as seen.</summary>
    internal const float imagePreviewDuration = 4;
    /// <summary>Seconds without a touch after which nothing is repeated.</summary>
    internal const float Patience = 30;

    [Bound] private Canvas Scene = null!;
    [Bound] private SceneObject Coming = null!;
    [Bound] private Shape Ground = null!;
    /// <summary>The picture of a chest or a pack of stickers, which bobs.</summary>
    [Bound] private Picture staticItemPreview = null!;

    private readonly Dictionary<string, SceneObject> players_ = [];
    [Bound] private Label previewNameText = null!;
    /// <summary>Whether the preview shows the thing's name, where nothing else does.</summary>
    public bool ShowsName { get; set; }
    private bool disableSound;
    private ItemPreviewRequest request_;
    private Action? onPreviewComplete_;
    private string ground_ = "";

    /// <summary>Told when the player taps the preview to see it once more.</summary>
    public event Action? Repeated;

    protected override void OnRectChanged()
    {
        if (Frame.Width > 0 && Frame.Height > 0) Scene.WorldUnits = Math.Min(Frame.Width / Scene.Frame.Width, Frame.Height / Scene.Frame.Height);
    }

    protected override void OnCreated() => OnRectChanged();
    protected override void OnDisabled() => Stop();

    /// <summary>Keeps the preview silent where it plays by itself. Once the player taps it, it's heard all the same.</summary>
    public void SetDisableSound(bool value) => disableSound = value;

    /// <summary>Whether a kind of reward has a preview. Coins and the like have none.</summary>
    public static bool CanPreview(string itemType) =>
        itemType is "chest" or "albumCardPack" || InventoryController.GetTypeFromString(itemType) != InventoryCardType.NONE;

    /// <summary>Shows a thing. A preview of the same thing goes on as it is, unless the caller waits for its end.</summary>
    /// <param name="request">The thing.</param>
    /// <param name="onComplete">Called once the thing has been seen, and never within this call. Not when something else takes its place.</param>
    public void Play(ItemPreviewRequest request, Action? onComplete = null)
    {
        var card = InventoryController.Instance.GetInventoryCardInfo(InventoryController.GetTypeFromString(request.ItemType), request.AssetId);
        if (request.Level == 0) request = request with { Level = Math.Max(1, card?.Level ?? 1) };
        if (request == request_ && onComplete == null) return;
        Stop();
        (request_, onPreviewComplete_) = (request, onComplete);
        SetGround(card?.rarity ?? "");
        previewNameText.Object.Parent!.SetActive(ShowsName);
        if (ShowsName)
            previewNameText.UpdateTokenAndRefresh(card?.Item.Title
                ?? (request.ItemType == "chest" ? $"CHEST_{request.AssetId}_TEXT_TOKEN" : "CARD_TEXT_TOKEN"));
        staticItemPreview.Object.SetActive(card == null);
        if (card != null) ShowInPlay(card);
        else
        {
            staticItemPreview.Art = request.StaticSprite;
            // A preview without a picture ends at once.
            Schedule(CompletePreview, request.StaticSprite.Length > 0 ? imagePreviewDuration : 0);
        }
    }

    private void SetGround(string rarity)
    {
        if (ground_.Length > 0) GetComponent<Looks>()!.Set(ground_, false);
        ground_ = rarity.ToLowerInvariant();
        if (ground_.Length > 0) GetComponent<Looks>()!.Set(ground_, true);
        Ground.Material = InventoryViewUtils.GetMaterialForPopupBGBasedOnRarity(rarity);
    }

    private void ShowInPlay(InventoryCardInfo card)
    {
        var view = card.type switch
        {
            InventoryCardType.DICE => "Dice",
            InventoryCardType.PAWN => request_.IsAnimated ? "PawnKill" : "Pawn",
            InventoryCardType.TRAIL => "Trail",
            InventoryCardType.BOARD => "Board",
            InventoryCardType.FRAME => "Frame",
            _ => "Emoji",
        };
        if (!players_.TryGetValue(view, out var player)) players_[view] = player = Views.Create("Previews/" + view, Scene.Object);
        player.SetActive(true);
        var (request, onComplete) = (request_, onPreviewComplete_);
        Coming.SetActive(!ItemArt.Await(card.Kind, request.AssetId, request.Level, this, () =>
        {
            if (request != request_) return;
            Stop();
            Play(request, onComplete);
        }));
        player.GetComponent<IItemPreview>()!.Play(request, disableSound, OnPreviewFinish);
    }

    /// <summary>Completes a preview in the next frame, when the view that plays it has finished its own work.</summary>
    private void OnPreviewFinish() => Schedule(CompletePreview, 0);

    private void CompletePreview()
    {
        var complete = onPreviewComplete_;
        onPreviewComplete_ = null;
        complete?.Invoke();
    }

    public void Stop()
    {
        (request_, onPreviewComplete_) = (default, null);
        Cancel(nameof(CompletePreview));
        staticItemPreview.Object.SetActive(false);
        Coming.SetActive(false);
        foreach (var player in players_.Values) player.SetActive(false);
    }

    public void OnPointerClick(Touch touch) => Repeat();

    /// <summary>Plays the preview once more, with sound.</summary>
    private void Repeat()
    {
        foreach (var player in players_.Values)
            if (player.ActiveSelf) player.GetComponent<IItemPreview>()!.Play(request_, false, OnPreviewFinish);
        Repeated?.Invoke();
    }
}
