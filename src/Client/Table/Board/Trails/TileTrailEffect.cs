using System.Numerics;

namespace Duzu;

/// <summary>Times and places of the marks of all trails.</summary>
public static class TrailConsatantData
{
    public const string PopState = "pop", LoopState = "loop", HideState = "end";
    /// <summary>Seconds after which a mark goes on from "pop" to "loop".</summary>
    public const float TransitionDelay = .45f;
    public const float HideStateDuration = .3f;
    /// <summary>Seconds from the end of a move to the fading of what is left.</summary>
    public const float FinalHoldDuration = .35f;
    /// <summary>The mark's place, from the cell's middle, in the board's units.</summary>
    public static readonly Vector2 MarkerOffset = new(0, .05f);
}

/// <summary>What a player's trail shows on the cells, and how its steps sound.</summary>
/// <param name="MarkerArt">The picture of a mark.</param>
/// <param name="StepSfx">The sound in place of an ordinary step's.</param>
public sealed record TileTrailEffect(string MarkerArt, string StepSfx)
{
    /// <summary>The effect of a trail; null without one, and until its picture is there.</summary>
    public static TileTrailEffect? Create(string trailId)
    {
        // "No trail" is a thing, too, with a bundle of its own.
        if (trailId is "" or "default" || !ItemArt.Await("trail", trailId, 1, BoardLoader.Instance, () => { })) return null;
        var bundle = ConfigurationController.TileTrail.Config?.AssetInfo.GetValueOrDefault(trailId)?.assetDlc.bundleName;
        return Art.Pictures.Find("trail", bundle ?? trailId, "mark") is { } art ? new(art, SkinEffect.SoundOf(bundle ?? "") ?? "Sounds/trail_step") : null;
    }
}
