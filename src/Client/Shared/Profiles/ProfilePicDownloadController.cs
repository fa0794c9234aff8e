namespace Duzu;

/// <summary>
/// Brings players' pictures to this device, each once. A picture that has failed too often isn't tried again until the game is started anew.
/// </summary>
public sealed class ProfilePicDownloadController : AbstractController<ProfilePicDownloadController>
{
    private const int MAXCOUNT = 3;

    private readonly Dictionary<string, int> retryCount_ = [];

    protected override bool BelongsToDevice => true;

    internal static string picPath_ => DownloadManager.GeneratePath("profile_pictures");

    public static string GetProfilePicUrl(string snuid) => Path.Combine(picPath_, snuid + ".png");
    public static bool ProfileExists(string snuid) => File.Exists(GetProfilePicUrl(snuid));

    /// <param name="snuid">The picture's name. It comes from outside: only a plain one becomes part of a path.</param>
    /// <param name="callback">Gets the name when the picture is there, and nothing when it isn't to be had.</param>
    /// <param name="address">Where it is; empty for the game's own server.</param>
    public void QueueDownload(string snuid, Action<string> callback, string address = "")
    {
        if (!IsPlain(snuid) || !DownloadManager.Instance.HasInternet() || retryCount_.GetValueOrDefault(snuid) >= MAXCOUNT)
        {
            callback("");
            return;
        }
        var request = DownloadManager.CreateDownloadRequest();
        // The server keeps all named pictures where those of computer players are.
        if (address.Length == 0) address = $"{UserApiController.Instance.getActiveApiUrl()}/content/assets/botProfilePics/{snuid}.png";
        (request.Url, request.FileDestination, request.Priority) = (address, GetProfilePicUrl(snuid), DownloadPriority.FIRSTGAME);
        request.OnSuccess = _ => callback(snuid);
        request.OnFailure = _ =>
        {
            retryCount_[snuid] = retryCount_.GetValueOrDefault(snuid) + 1;
            callback("");
        };
        DownloadManager.Instance.Enqueue(request);
    }

    internal static bool IsPlain(string name) => name.Length is > 0 and <= 64 && name.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-');
}
