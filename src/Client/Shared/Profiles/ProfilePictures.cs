using System.Security.Cryptography;
using System.Text;
using SkiaSharp;

namespace Duzu;

/// <summary>Pictures that players have brought from an account elsewhere. A picture never changes: a new one has another name.</summary>
public static class ProfilePictures
{
    private const int Size = 240;
    private const float LongestWait = 12;

    private static readonly Dictionary<string, Task<SKImage?>> known_ = [];

    /// <summary>The picture of a player who shows their own; null when there is none.</summary>
    public static async Task<SKImage?> Of(string pid)
    {
        var name = pid == UserController.GetCurrentUser()?.Pid
            ? LoginAccountController.Instance.OwnPicture
            : (await ProfileServiceController.Instance.Find(pid, LongestWait))?.picture ?? "";
        return name.Length == 0 ? null : await Get(name);
    }

    /// <summary>A picture from the disk, or from the server.</summary>
    /// <param name="name">The picture's name, with its ending or without; some servers say its whole address.</param>
    public static Task<SKImage?> Get(string name)
    {
        var address = Uri.TryCreate(name, UriKind.Absolute, out var link) && link.Scheme is "http" or "https" ? name : "";
        name = address.Length > 0 ? Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(address))) : Path.GetFileNameWithoutExtension(name);
        if (!ProfilePicDownloadController.IsPlain(name)) return Task.FromResult<SKImage?>(null);
        // What couldn't be had may come another time.
        if (known_.TryGetValue(name, out var known) && !(known.IsCompleted && known.Result == null)) return known;
        return known_[name] = Load(name, address);
    }

    private static async Task<SKImage?> Load(string name, string address)
    {
        if (!ProfilePicDownloadController.ProfileExists(name))
        {
            var done = new TaskCompletionSource<bool>();
            ProfilePicDownloadController.Instance.QueueDownload(name, snuid => done.TrySetResult(snuid.Length > 0), address);
            if (!await done.Task) return null;
        }
        try { return await Task.Run(() => Read(ProfilePicDownloadController.GetProfilePicUrl(name))); }
        catch (IOException exception)
        {
            TWLogger.Log($"The picture {name} can't be read: {exception.Message}");
            return null;
        }
    }

    /// <summary>Reads a picture and makes it round, as all faces are.</summary>
    private static SKImage? Read(string file)
    {
        using var picture = SKImage.FromEncodedData(file);
        if (picture == null) return null;
        using var surface = SKSurface.Create(new SKImageInfo(Size, Size));
        using var circle = new SKRoundRect(SKRect.Create(Size, Size), Size / 2f);
        surface.Canvas.ClipRoundRect(circle, antialias: true);
        var side = Math.Min(picture.Width, picture.Height);
        surface.Canvas.DrawImage(picture, SKRect.Create((picture.Width - side) / 2f, (picture.Height - side) / 2f, side, side), SKRect.Create(Size, Size),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    internal static void DeleteCachedProfilePic()
    {
        if (DuzuCache.CanDeleteProfilePics()) TryDeleteCachedProfilePicFilesAndUpdateTime(out _);
    }

    /// <summary>Drops the pictures on the disk when the server knows of newer ones: once for each version.</summary>
    internal static void HandleProfilePicInvalidation(ProfilePicInvalidateData? news)
    {
        if (news is not { isProfilePicInvalidate: true, version.Length: > 0 } || news.version == DuzuCache.GetProfilePicInvalidateVersion()
            || !TryDeleteCachedProfilePicFilesAndUpdateTime(out var existed))
            return;
        TW.StatsController.CountV2("debug", 1, "profile_pic_invalidate", DuzuCache.Pid, DuzuCache.GetProfilePicInvalidateVersion(), news.version,
            existed ? "deleted" : "missing");
        DuzuCache.SaveProfilePicInvalidateVersion(news.version);
    }

    private static bool TryDeleteCachedProfilePicFilesAndUpdateTime(out bool existed)
    {
        known_.Clear();
        var folder = ProfilePicDownloadController.picPath_;
        existed = Directory.Exists(folder);
        try { if (existed) Directory.Delete(folder, true); }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            TWLogger.LogException(exception);
            return false;
        }
        DuzuCache.ProfilePicDelTime = Utils.SecondsNow();
        return true;
    }
}

public sealed class OldPicturesFeature : Feature
{
    public override void OnSettled(UserGetResponse answer)
    {
        ProfilePictures.DeleteCachedProfilePic();
        if (!answer.OfflineUser) ProfilePictures.HandleProfilePicInvalidation(answer.user.profilePicInvalidate);
    }
}
