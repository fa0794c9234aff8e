/*
 * Previews pawns and trails, by means of a PawnGameScenePreview that plays the scene and a still
 * picture for when it doesn't. Both previews set the scene up in the same order: movement data,
 * activation, Init, then ShowPreview with a callback. A trail repeats within the scene itself,
 * whereas a capture plays once per ShowPreview, so its callback decides what follows: back to the
 * picture, or another round. Disabling either preview hides the scene, which stops its routines.
 */
using System.Collections;

namespace Duzu;

/// <summary>A pawn as cards show it.</summary>
public sealed class PawnImagePreview : Component
{
    [Bound] private Picture previewImg = null!;
    [Bound] private SceneObject loadingRect = null!;

    public void Init(string pawnSkinId)
    {
        var picture = InventoryController.Instance.GetInventoryCardInfo(InventoryCardType.PAWN, pawnSkinId)!.Picture;
        var isComing = AssetBundleManager.IsOnItsWay(picture);
        previewImg.Object.SetActive(!isComing);
        loadingRect.SetActive(isComing);
        // A picture without art of its own falls back to the general pawn reward.
        if (!isComing) previewImg.Art = Art.Pictures.Named(picture) ?? Art.Pictures.Find("reward", "pawn")!;
    }
}

/// <summary>A pawn's picture, with a button that has it capture another one; or a trail that is drawn over and over.</summary>
public sealed class PawnAssetPreview : Component, IItemPreview
{
    [Bound] private PawnGameScenePreview gameScenePreview = null!;
    [Bound] private PawnImagePreview staticPreview = null!;
    [Bound] private Button previewBtn = null!;
    /// <summary>
    /// Kept because a click, and the return to the picture after it, come long after Play.
    /// </summary>
    private string _previewAssetId = "";
    public PawnPreviewType PreviewType { get; set; }

    private string InventoryTypeKey => PreviewType == PawnPreviewType.Trail ? "trail" : "pawn";

    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        gameScenePreview.SetStoreBundleCarouselMode(disableSound);
        Init(request.AssetId, onPreviewFinish);
    }

    private void Init(string id, Action onPreviewFinish)
    {
        _previewAssetId = id;
        // PreviewType has to be set before Play. A capture waits behind its picture for a click
        // and doesn't use onPreviewFinish; a trail starts at once and calls it after each round.
        if (PreviewType == PawnPreviewType.Kill) ShowStaticPreview();
        else PlayPreview(() =>
        {
            // Only its first round is heard.
            gameScenePreview.SetStoreBundleCarouselMode(true);
            onPreviewFinish();
        });
    }

    private void ShowStaticPreview()
    {
        gameScenePreview.Hide();
        staticPreview.Object.SetActive(true);
        staticPreview.Init(_previewAssetId);
        previewBtn.Object.SetActive(true);
        // The button stays disabled while the art is awaited, and the callback enables it.
        previewBtn.Interactable = ItemArt.Await(InventoryTypeKey, _previewAssetId, 1, this, () => previewBtn.Interactable = true);
    }

    private void OnPreviewClick()
    {
        TW.StatsController.CountV2("debug", 1, "asset_preview_play", InventoryTypeKey, _previewAssetId);
        gameScenePreview.SetStoreBundleCarouselMode(false);
        PlayPreview(ShowStaticPreview);
    }

    private void PlayPreview(Action onPreviewFinish)
    {
        staticPreview.Object.SetActive(false);
        previewBtn.Object.SetActive(false);
        // The pawn lands first on 15 and goes on to 18 for a trail, or to 16 for a capture, where
        // the other pawn also ends up.
        var last = PreviewType == PawnPreviewType.Trail ? 18 : 16;
        // Init builds the pawns from this data, so it must come first; ShowPreview on an inactive
        // scene would only be put off until it's enabled.
        gameScenePreview.UpdateMovementData(15, last, last, true, 1, 1);
        gameScenePreview.Object.SetActive(true);
        gameScenePreview.Init(new(_previewAssetId, PreviewType));
        gameScenePreview.ShowPreview(onPreviewFinish);
    }

    protected override void OnDisabled() => gameScenePreview.Hide();
}

/// <summary>Shows from near how a pawn captures another one, over and over, where previews play by themselves.</summary>
public sealed class PawnAssetPreviewWithOnlyKill : Component, IItemPreview
{
    private const int Cell = 18;
    private const float SelfScale = 2.2f, TargetScale = 1.5f;

    [Bound] private PawnGameScenePreview gameScenePreview = null!;

    public void Play(ItemPreviewRequest request, bool disableSound, Action onPreviewFinish)
    {
        // Ends a Repeat still waiting for the previous item, which would otherwise start a round
        // with the old callback.
        StopAllRoutines();
        gameScenePreview.SetStoreBundleCarouselMode(disableSound);
        Init(request.AssetId);
        ShowGameScenePreview(() =>
        {
            gameScenePreview.SetStoreBundleCarouselMode(true);
            onPreviewFinish();
        });
    }

    private void Init(string id)
    {
        // With all three cells at 18 the pawn makes a single hop, from 17. Passing false makes
        // that hop quick, .4 * .2 = .08 seconds, and lets TargetScale take effect.
        gameScenePreview.UpdateMovementData(Cell, Cell, Cell, false, SelfScale, TargetScale);
        gameScenePreview.Object.SetActive(true);
        gameScenePreview.Init(new(id, PawnPreviewType.Kill));
    }

    private void ShowGameScenePreview(Action onComplete) => gameScenePreview.ShowPreview(() =>
    {
        onComplete();
        // Nobody looks at an empty board.
        if (Object.IsActive) StartRoutine(Repeat(onComplete));
    });

    /// <summary>
    /// Doesn't call Init again: ShowPreview puts the same pawns back in their places.
    /// </summary>
    private IEnumerator Repeat(Action onComplete)
    {
        yield return Wait.Until(() => Stage.Untouched < ItemPreviewComponent.Patience);
        ShowGameScenePreview(onComplete);
    }

    protected override void OnDisabled() => gameScenePreview.Hide();
}
