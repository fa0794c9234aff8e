using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>What a game has brought besides its prize. Each thing falls before the player's eyes, and rests beside the winner's picture.</summary>
public sealed class ResultExtras : Component
{
    private const float Falls = .5f, IsLookedAt = .3f, Goes = .6f, Large = 2.2f;
    private const float Edge = 12, Beside = 452, BesideBroad = 300, Between = 236, FromTop = 300, FromTopBroad = 210, BelowTitle = 132, BelowThing = 24;
    /// <summary>The first stands in the middle.</summary>
    private static readonly int[] belowTitle_ = [0, -1, 1];

    [Bound] private SceneObject Thing = null!;
    private readonly List<Frame> landed_ = [];
    private readonly List<SceneObject> resultPopupEventCards_ = [];

    private Frame Find(string name) => Object.Parent!.FindDeep(name)!.Frame;
    private SceneObject ResultPopupEventFLayer => Find("ResultPopupEventFLayer").Object;

    public SceneObject? AddCard(string view)
    {
        // Below many players there is no room for lost coins, too.
        if (Object.Parent!.GetComponentsInChildren<ResultCard>(false).Count() > 2)
            Object.Parent!.GetComponentInChildren<ResultPurse>(true)!.HideResultPopupEventRecoverCoins();
        ResultPopupEventFLayer.SetActive(true);
        var card = Views.Create(view, ResultPopupEventFLayer);
        resultPopupEventCards_.Add(card);
        Utils.PunchScale(card, .04f, .3f);
        return card;
    }

    private void ClearResultPopupEventCards()
    {
        foreach (var card in resultPopupEventCards_) card.Destroy();
        resultPopupEventCards_.Clear();
        ResultPopupEventFLayer.SetActive(false);
    }

    public void Clear()
    {
        ClearResultPopupEventCards();
        foreach (var thing in Frame.Object.Children.Where(thing => thing != Thing).ToArray()) thing.Destroy();
        landed_.Clear();
    }

    protected override void OnDisabled() => Clear();

    protected override void OnFrame()
    {
        for (var i = 0; i < landed_.Count; i++) landed_[i].Position = PlaceOf(i, landed_[i]);
    }

    private Vector2 PlaceOf(int number, Frame thing)
    {
        var stage = Find("Stage");
        var (winner, side) = (stage.WorldBounds, number % 2 * 2 - 1);
        var (isBroad, unit) = (PopupLayer.IsBroad(Frame.Size), winner.Width / stage.Width);
        // Two winners leave no room beside them.
        if (isBroad && number < belowTitle_.Length && Find("HeaderText").WorldBounds is var title
            && title.Y - Find("Choice").WorldBounds.Top > 2 * BelowTitle * unit
            && resultPopupEventCards_.Count == 0 && !Find("RecoverCoinOuter").Object.ActiveSelf)
            return new(title.Center.X + belowTitle_[number] * Between * unit, title.Y - BelowTitle * unit);
        // Beside the winner there is room for two; below the places, as long as they are few.
        if (isBroad && number >= 2 && Object.GetComponentInParent<PopupComponent>()?.Content is { } places
            && !Find("RecoverCoinOuter").Object.ActiveSelf
            && (places.Frame.WorldBounds, Find("Choice").WorldBounds.Top) is var (panel, foot) && panel.Y - foot > (thing.Height + BelowThing) * unit)
            return new(panel.Center.X + side * ((number - 1) / 2) * Between * unit, (panel.Y + foot + BelowThing * unit) / 2);
        var (beside, fromTop) = isBroad ? (BesideBroad, FromTopBroad) : (Beside, FromTop);
        // The share button is at the left.
        if (isBroad) side = -side;
        var place = new Vector2(winner.Center.X, winner.Top) + new Vector2(side * beside, -fromTop - number / 2 * Between) * unit;
        // Its name is to be read whole.
        var half = (Math.Max(thing.Width, thing.Object.GetComponentInChildren<Row>(true)!.Frame.Width) / 2 + Edge) * (Frame.WorldBounds.Width / Frame.Width);
        // What is written below it isn't on the title.
        if (isBroad && number < 2) place.Y = Math.Max(place.Y, Find("HeaderText").WorldBounds.Top + (thing.Height / 2 + BelowThing) * unit);
        // Beside a small picture it stands as high as the share button.
        if (isBroad && side < 0 && Find("CameraBtn").WorldBounds is var share && place.Y + thing.Height / 4 * unit > share.Y)
            place.X = Math.Max(place.X, share.Right + thing.Width * .4f * unit);
        return place with { X = Math.Clamp(place.X, Frame.WorldBounds.X + half, Frame.WorldBounds.Right - half) };
    }

    /// <summary>A view that flies to its place by itself.</summary>
    public SceneObject AddThing(string view) => Views.Create(view, Object);

    /// <summary>Where the next thing comes to rest.</summary>
    public Vector2 PlaceFor(Frame thing) => PlaceOf(landed_.Count, thing);

    /// <summary>It has come there, and stays however the window changes.</summary>
    public void Keep(Frame thing) => landed_.Add(thing);

    public IEnumerator Bring(string art, string text)
    {
        if (!this.Exists() || !IsRunning) yield break;
        var item = Thing.Copy(Object);
        item.SetActive(true);
        var thing = item.Frame;
        item.GetComponentInChildren<Picture>()!.Art = art;
        var words = item.GetComponentInChildren<Label>(true)!;
        words.Text = text;
        words.Object.Parent!.SetActive(false);
        (thing.Scale, thing.Position) = (new(Large), new(0, Frame.WorldBounds.Top + thing.Height));
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_DROP_RESULT_SCREEN, SOUNDPOOL.COMMON);
        yield return thing.MoveThrough([Vector2.Zero], Falls, curved: false).Ease(Ease.OutBack);
        yield return Wait.Seconds(IsLookedAt);
        if (!item.Exists()) yield break;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_SLIDE_TO_BOTTOM_RESULT_SCREEN, SOUNDPOOL.COMMON);
        thing.Scale(1, Goes).Ease(Ease.InOutSine);
        yield return thing.MoveThrough([PlaceFor(thing)], Goes, curved: false).Ease(Ease.InOutSine);
        if (!item.Exists()) yield break;
        words.Object.Parent!.SetActive(true);
        Keep(thing);
    }
}
