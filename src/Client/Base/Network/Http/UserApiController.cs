namespace Duzu;

/// <summary>
/// Chooses between the two addresses of the server. Two network failures in a row switch over; when the main address has failed in run after run, the other
/// is used from the start.
/// </summary>
public sealed class UserApiController
{
    private const int MAX_MAIN_SERVER_FAILED_COUNT = 6;
    private const string FailedCountKey = "tw:t:main_server_failed_retires";
    private static UserApiController? instance;

    private readonly string MAIN_SERVER_ADDRESS, FALLBACK_SERVER_ADDRESS;
    private string currentAddress;
    private int requestFailures, currentMainServerFailedCount;
    private bool isFallbackConnectedSuccessFully;

    internal UserApiController(string main, string fallback) => (currentAddress, MAIN_SERVER_ADDRESS, FALLBACK_SERVER_ADDRESS) = (main, main, fallback);

    public static UserApiController Instance => instance ??= Create(ConfigurationController.Instance.BaseConfiguration);
    private static UserApiController Create(BaseConfiguration configuration) => new(configuration.StateServerAddress, configuration.StateServerAddressFallback);
    internal static void Forget() => instance = null;

    /// <summary>The address in use, to which the path of a call is appended.</summary>
    public string getActiveApiUrl()
    {
        currentMainServerFailedCount = DuzuCacheReaderWriter.Instance.GetIntFromCache(FailedCountKey + DuzuCache.Pid);
        if (currentMainServerFailedCount > MAX_MAIN_SERVER_FAILED_COUNT) currentAddress = FALLBACK_SERVER_ADDRESS;
        return currentAddress;
    }

    /// <summary>Notes that the server answered, whatever it said.</summary>
    public void onRequestSuccess()
    {
        requestFailures = 0;
        if (currentAddress == MAIN_SERVER_ADDRESS) currentMainServerFailedCount = 0;
        else
        {
            if (!isFallbackConnectedSuccessFully) currentMainServerFailedCount++;
            isFallbackConnectedSuccessFully = true;
        }
        UpdateCacheCount();
    }

    public void onRequestFailure()
    {
        if (++requestFailures > 1)
        {
            if (currentAddress == MAIN_SERVER_ADDRESS) currentAddress = FALLBACK_SERVER_ADDRESS;
            else
            {
                currentAddress = MAIN_SERVER_ADDRESS;
                currentMainServerFailedCount = 0;
            }
            requestFailures = 0;
        }
        UpdateCacheCount();
    }

    public void UpdateCacheCount() => DuzuCacheReaderWriter.Instance.SaveIntToCache(FailedCountKey + DuzuCache.Pid, currentMainServerFailedCount);
}
