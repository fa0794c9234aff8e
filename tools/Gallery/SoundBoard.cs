/*
 * Lists the game's sounds as cells that draw their wave and play when tapped. A routine copies the
 * pattern cell for each sound file and gives the clip to its SoundWave, which turns the samples
 * into bar heights once. A tap stores the playing voice in the wave, which then redraws each frame
 * until the voice ends.
 */
using System.Collections;
using SkiaSharp;

namespace Gallery;

/// <summary>Every sound with its shape; a tap plays it, as loud as the player's two switches let it.</summary>
internal sealed class SoundBoard : Component
{
    [Bound] private SceneObject sounds = null!;
    [Bound] private SceneObject sound = null!;
    [Bound] private Toggle effects = null!;
    [Bound] private Toggle music = null!;

    protected override void OnStarted()
    {
        effects.Changed += SoundManager.Instance.SetSoundFxState;
        music.Changed += SoundManager.Instance.SetMusicState;
        StartRoutine(Fill());
    }

    /// <summary>
    /// Sounds would otherwise play on after the page has gone.
    /// </summary>
    protected override void OnDisabled() => SoundManager.Instance.StopAllSounds();

    private IEnumerator Fill()
    {
        // False sorts before true, so paths with "music" come last; the rest keep their order.
        foreach (var path in Resources.List("Sounds", SoundRecipe.Ending).OrderBy(path => path.Contains("music")))
        {
            var cell = sound.Copy(sounds);
            var wave = cell.GetComponentInChildren<SoundWave>(true)!;
            wave.Sound = SoundRecipe.Load(path)!;
            // Drops the first folder and the underscores: "Sounds/dice_roll" becomes "dice roll".
            cell.FindDeep("Name")!.GetComponent<Label>()!.Text = path[(path.IndexOf('/') + 1)..].Replace('_', ' ');
            cell.FindDeep("Length")!.GetComponent<Label>()!.Text = $"{wave.Sound.Length:0.0} s";
            cell.GetComponent<Button>()!.Clicked += () =>
            {
                // Only one sound is heard at a time.
                SoundManager.Instance.StopAllSounds();
                wave.Voice = path.Contains("music") ? SoundManager.Instance.PlayBgMusic(wave.Sound, SOUNDPOOL.MUSIC, true, "")
                    : SoundManager.Instance.PlaySound(wave.Sound, SOUNDPOOL.COMMON);
            };
            cell.SetActive(true);
            // Gives way after each cell, so that loading many sounds doesn't hold up the page.
            yield return null;
        }
    }
}

/// <summary>How loud a sound is from moment to moment, and how far it has played.</summary>
internal sealed class SoundWave : Graphic
{
    private const int Bars = 48;
    private static readonly SKColor waiting_ = new(0xC4, 0x50, 0x1D), played_ = new(0x18, 0x7C, 0x78);
    private float[] heights_ = [];

    public Voice? Voice { get; set; }

    public SoundClip Sound
    {
        get;
        set
        {
            field = value;
            // Of 100 samples each part holds 2, and the two parts beyond the 48th are left out.
            // Under 48 samples, each has its own bar.
            var part = Math.Max(1, value.Samples.Length / Bars);
            var peaks = value.Samples.Chunk(part).Take(Bars).Select(samples => samples.Max(MathF.Abs)).ToArray();
            // The root lifts quiet parts: a quarter of the loudest peak still gets half the
            // height.
            heights_ = [.. peaks.Select(peak => MathF.Sqrt(peak / peaks.Max()))];
            Changed();
        }
    } = null!;

    protected override void OnFrame()
    {
        if (Voice == null) return;
        // Dropping the voice before the last redraw returns the bars to the waiting colour.
        if (!Voice.IsPlaying) Voice = null;
        Changed();
    }

    protected override void Draw(SKCanvas canvas, SKRect rect, float opacity)
    {
        using var paint = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeWidth = rect.Width / Bars * .6f };
        var place = Voice == null ? 0 : Voice.Time / Sound.Length;
        for (var i = 0; i < heights_.Length; i++)
        {
            var (x, half) = (rect.Left + (i + .5f) * rect.Width / Bars, Math.Max(1, heights_[i] * rect.Height / 2));
            // Halfway through, bars 0 to 23 of 48 count as played.
            paint.Color = Faded((float)i / Bars < place ? played_ : waiting_, opacity);
            canvas.DrawLine(x, rect.MidY - half, x, rect.MidY + half, paint);
        }
    }
}
