/*
 * Decides which bundles are offered unasked, as popups and as lobby entries. The sale popup picks
 * a bundle at random while it is asked whether it can show, and Create uses that pick. The offer
 * for newcomers and the lobby entries keep no pick: they look up the first bundle that can be
 * bought each time, so they follow a purchase or an expiry by themselves.
 */
namespace Duzu;

/// <summary>The store's bundles that are there only for a while.</summary>
public sealed class BundleSalePopupAutoShow() : OfferAutoShow(POPUPS.BUNDLE_POPUP, "bundlepopup", 402)
{
    private const int FromLevel = 3;
    /// <summary>
    /// Set by Choose and read by Create, so one of the two checks has to come first; without a pick
    /// Create returns null.
    /// </summary>
    private BundlePackData? pack_;

    /// <summary>
    /// Below level 3, or without a user, the pick is cleared and the answer is false. Each call
    /// picks anew and replaces the one before.
    /// </summary>
    private bool Choose(bool byPassCondition) => (pack_ = UserController.GetCurrentUser() is { Level: >= FromLevel } ? BundleController.Instance.GetRandomFilteredBundleMeta(byPassCondition) : null) != null;

    public override bool CanShow() => Choose(byPassCondition: false);
    /// <summary>
    /// If this popup was the last one shown, the answer is false before Choose runs, and the
    /// earlier pick stays.
    /// </summary>
    public override bool CanShowIapPopup() => DuzuCache.LastShownIapPopup != GetPopupNameIap() && Choose(byPassCondition: true);

    protected override SceneObject? Create(string source)
    {
        if (pack_ == null) return null;
        BundleController.MarkPopupShownForBundleId(pack_.BundleId);
        return BundlePopup.Create(pack_, source);
    }
}

/// <summary>What only newcomers are offered, and who has never paid: once a day.</summary>
public sealed class EarlyPayerIapShow() : OfferAutoShow(POPUPS.BUNDLE_POPUP, "earlyPayer", 406)
{
    /// <summary>
    /// All "starter" bundles come before those of "first"; null when none can be bought.
    /// </summary>
    internal static BundlePackData? Pack => new[] { "starter", "first" }.SelectMany(BundleController.Instance.At).FirstOrDefault(BundleController.Instance.CanBuy);

    /// <summary>It's always the first that is asked.</summary>
    public override void SetIapPopupPriority(int priority) { }

    public override bool CanShow() => Pack is { } pack && !BundleController.isPopupShownForBundleId(pack.BundleId);
    public override bool CanShowIapPopup() => CanShow();

    protected override SceneObject? Create(string source)
    {
        // Looked up again, as the bundle may have run out or been bought since CanShow.
        if (Pack is not { } pack) return null;
        BundleController.MarkPopupShownForBundleId(pack.BundleId);
        return BundlePopup.Create(pack, source);
    }
}

public static partial class LobbyEntries
{
    public static readonly LobbyEntry Starter = Bundle("starter", "Art/starter-pack", "STARTER_PACK");
    public static readonly LobbyEntry First = Bundle("first", "Art/gift-flower", "BUNDLE_FIRST");

    private static LobbyEntry Bundle(string place, string picture, string token)
    {
        // Asked anew by each of the functions below, so the entry vanishes with its bundle. It
        // also puts off the use of BundleController until the lobby asks, not when these static
        // fields are set.
        BundlePackData? Current() => BundleController.Instance.At(place).FirstOrDefault(BundleController.Instance.CanBuy);
        return new()
        {
            Name = place + "_pack", Place = LobbyPlace.Offer, Picture = picture, Token = token, Colour = "berry",
            IsThere = () => Current() != null,
            SecondsLeft = () => Current() is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
            Open = () => { if (Current() is { } pack) BundlePopup.Show(pack, "lobby"); },
        };
    }
}
