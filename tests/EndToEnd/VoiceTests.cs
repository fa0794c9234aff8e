/*
 * Plays the real game in two windows to check talking at a table and meeting in a room. For the
 * talk, Whistle writes a file that one window takes as its microphone, and the other window's
 * output goes to the file Heard. Loudness measures the end of that file while it still grows, and
 * Await polls it until the whistle is clearly there or clearly gone. Each press of a microphone
 * must therefore be followed by an Await before the next press. The room test needs no sound and
 * compares only the names that each window shows.
 */
using System.Runtime.InteropServices;

namespace Duzu.EndToEnd;

/// <summary>Two windows talk at one table. The sound library plays a file as the microphone of one, and writes down what comes out of the other.</summary>
public sealed class VoiceTests() : RealGame("voice-")
{
    /// <summary>The pitch of the whistle, in Hz: no music or effect has much of it.</summary>
    private const float Pitch = 3130;
    /// <summary>
    /// The output is counted as two channels of four-byte floats, so half a second is
    /// BytesPerSecond / 2 bytes. The microphone file has one channel only.
    /// </summary>
    private const int MicrophoneSeconds = 90, BytesPerSecond = SoundClip.OutputRate * 2 * sizeof(float);

    private string Heard => Path.Combine(data_, "heard.raw");

    /// <summary>
    /// Taking the fraction of a turn before multiplying by 2π keeps the sine's argument below one
    /// turn, also after 90 seconds of samples.
    /// </summary>
    private string Whistle()
    {
        var samples = new float[SoundClip.OutputRate * MicrophoneSeconds];
        for (var i = 0; i < samples.Length; i++) samples[i] = .5f * MathF.Sin(2 * MathF.PI * (Pitch * i / SoundClip.OutputRate % 1));
        var file = Path.Combine(data_, "whistle.raw");
        File.WriteAllBytes(file, MemoryMarshal.AsBytes<float>(samples));
        return file;
    }

    /// <summary>How loud the whistle was in what was played in the last half second.</summary>
    private float Loudness()
    {
        // This needs at least half a second of output in the file: a seek to before its beginning
        // throws.
        var part = new byte[BytesPerSecond / 2];
        using (var file = new FileStream(Heard, FileMode.Open, FileAccess.Read, FileShare.ReadWrite))
        {
            // The game may be in the middle of writing a frame, which has 8 bytes. With a length
            // of 1,000,005 the last 5 bytes are left out, so that reading ends at a whole frame
            // and the channels don't change places.
            file.Seek(-part.Length - file.Length % 8, SeekOrigin.End);
            file.ReadExactly(part);
        }
        var samples = MemoryMarshal.Cast<byte, float>(part);
        // In pieces of 2 ms: after a hold-up a voice is played a little faster, and whistles higher.
        const int Piece = 2 * SoundClip.OutputRate / 500;
        // Half a second gives 250 pieces. One of 2 ms is so short that a slightly higher whistle
        // still counts.
        var (sum, pieces) = (0f, samples.Length / Piece);
        for (var piece = 0; piece < pieces; piece++)
        {
            // The piece is compared with a cosine and a sine of the pitch, so it doesn't matter at
            // which phase the whistle stands when the piece begins. The step of 2 takes the first
            // channel only.
            var (cos, sin) = (0f, 0f);
            for (var i = 0; i < Piece; i += 2)
            {
                var angle = 2 * MathF.PI * (Pitch * i / 2 / SoundClip.OutputRate % 1);
                (cos, sin) = (cos + samples[piece * Piece + i] * MathF.Cos(angle), sin + samples[piece * Piece + i] * MathF.Sin(angle));
            }
            // The root of the squares is the amplitude times half the number of frames, and a
            // piece has Piece / 2 frames; hence the 4. A whistle that arrives unchanged gives
            // about .5.
            sum += 4 * MathF.Sqrt(cos * cos + sin * sin) / Piece;
        }
        return sum / pieces;
    }

    /// <summary>
    /// Tries 100 times with pauses of .1 s. Heard means above .2 and silent means below .01; what
    /// lies between satisfies neither, so a whistle that is only fading keeps the wait going.
    /// </summary>
    private void Await(bool heard)
    {
        var loudness = 0f;
        for (var i = 0; i < 100; i++, Thread.Sleep(100))
            if ((loudness = Loudness()) > .2f == heard && (heard || loudness < .01f)) return;
        Assert.Fail($"{(heard ? "Nothing" : "Something")} is heard: {loudness}");
    }

    /// <summary>
    /// Presses the sign at the own seat or at the other one. Single throws unless exactly one sign
    /// fits, so both microphones must be in sight before this is called.
    /// </summary>
    private static void PressMicrophone(WindowDriver game, bool own)
    {
        // The own seat is the lower left one. The table still lies below the invitation until the game begins.
        game.Until(seen =>
        {
            var sign = seen.Single(sight => sight.Path.Contains("/voiceOb/mic") && sight is { X: < 0, Y: < 0 } == own);
            // The sign itself needn't take taps: what takes them is a parent at the same place.
            // Until there is one, the wait goes on.
            if (!seen.Any(sight => sight.TakesTaps && sign.Path.StartsWith(sight.Path + "/mic") && (sight.X, sight.Y) == (sign.X, sign.Y))) return false;
            game.Tap(sign.Place);
            return true;
        }, "a microphone to press");
    }

    [WindowFact]
    public void One_talks_and_the_other_hears_it_until_one_of_them_has_enough()
    {
        using var speaker = Start(player: "speaker", settings: new()
        {
            ["SDL_AUDIO_DRIVER"] = "disk", ["SDL_AUDIO_DISK_INPUT_FILE"] = Whistle(),
            ["SDL_AUDIO_DISK_OUTPUT_FILE"] = Path.Combine(data_, "speaker.raw"),
        });
        using var listener = Start(1280, 800, "listener", new() { ["SDL_AUDIO_DRIVER"] = "disk", ["SDL_AUDIO_DISK_OUTPUT_FILE"] = Heard });
        foreach (var game in new[] { speaker, listener })
        {
            game.Tap("LanguageCard", "English");
            game.Tap("FTUEOverlay");
            game.Tap("PrivateButton");
        }
        speaker.Tap("VoiceTick1V5");
        speaker.Tap("AllowButton");
        speaker.Tap("StartButton");
        var table = speaker.Read("PrivateKey");
        listener.Tap("joinLayer");
        listener.Tap("UserInputText");
        listener.Type(table);
        listener.Tap("EntryCode");
        // Whoever comes is asked there, and told where to think better of it.
        listener.Tap(text: "Not now");
        listener.Tap(text: "OK");
        speaker.Until(seen => seen.Any(sight => sight.Text == "Start when everybody's here!"), "the other at the table");
        speaker.Tap("StartButton");
        // PressMicrophone and the measuring depend on both seats having their sign.
        foreach (var game in new[] { speaker, listener }) game.Until(seen => seen.Count(sight => sight.Path.Contains("/voiceOb/mic")) == 2, "both microphones");
        Await(heard: true);
        Picture(listener, "hears");
        Picture(speaker, "speaks");
        // The listener silences the speaker for itself and takes that back; then the speaker does
        // the same at its own seat. Each silence is undone, so that the next one has something to
        // end.
        PressMicrophone(listener, own: false);
        Await(heard: false);
        PressMicrophone(listener, own: false);
        Await(heard: true);
        PressMicrophone(speaker, own: true);
        Await(heard: false);

        PressMicrophone(speaker, own: true);
        Await(heard: true);
        // The own seat is in the lower half, so the profile above the middle is the speaker's.
        listener.Tap(listener.Look().Single(sight => sight.Is("PlayerProfile") && sight.Y > 0).Place);
        listener.Tap("block");
        Picture(listener, "blocks");
        listener.Tap("PrimaryButton");
        Await(heard: false);
    }

    [WindowFact]
    public void Friends_meet_in_a_room_and_each_sees_who_comes_and_goes()
    {
        // A place without a name is an empty one and isn't counted.
        static void See(WindowDriver game, int people) =>
            game.Until(seen => seen.Count(sight => sight.Path.Contains("/People/") && sight.Is("Name") && sight.Text.Length > 0) == people,
                $"{people} people in the room");
        Dictionary<string, string> Silence() => new() { ["SDL_AUDIO_DRIVER"] = "dummy" };
        using var host = Start(player: "host", settings: Silence());
        using var guest = Start(1280, 800, "guest", Silence());
        foreach (var game in new[] { host, guest })
        {
            game.Tap("LanguageCard", "English");
            game.Tap("FTUEOverlay");
            game.Tap("friends");
        }
        // The host finds the guest by this code and asks; the guest has to accept before the host
        // opens a room, as the guest enters it as a friend.
        var code = guest.Read("Foot/CodeText");
        host.Tap("SearchByRefCodeBtn");
        host.Tap("codeInput");
        host.Type(code);
        host.Press("Return");
        host.Tap("Found/Add");
        guest.Tap("Requests");
        guest.Tap("Accept");
        host.Tap("CloseButton");
        Follow("tokkara://open?vc_url=rooms", "host");
        host.Tap("OpenMine");
        // The host is seen alone first, so that the 2 further down can only come from the guest's
        // entering.
        See(host, 1);
        guest.Tap("CloseButton");
        Follow("tokkara://open?vc_url=rooms", "guest");
        guest.Tap("EnterButton");
        See(guest, 2);
        See(host, 2);
        Picture(guest, "room");
    }
}
