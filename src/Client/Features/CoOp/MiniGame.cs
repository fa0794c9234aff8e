using System.Collections;
using System.Text;
namespace Duzu;

/// <summary>An event with a mini game: it knows the player's balance, and takes what a play has changed.</summary>
public interface IMiniGameHandler
{
    /// <summary>The id of the game; each has its own configuration.</summary>
    string GetId();
    /// <summary>Called with what a play has changed.</summary>
    void OnMiniGameServerUpdate(JSONNode handlerUpdate);
    /// <summary>The picture of the currency in which plays are paid.</summary>
    string GetCurrencyArt();
    string GetCurrency();
    bool HasBalanceToSpend(double cost);
    IEnumerator ShowInsufficientBalance(double cost);
    /// <summary>Whether plays are blocked now.</summary>
    bool IsPlayBlock();
    void BlockBackButton(bool block);
    /// <summary>Called when the player has seen the result of a play.</summary>
    void RefreshUI();
    void AddPlayerTapRequestParams(SpinWheelPlayerTap request);
    /// <summary>Called when the player tries to play although plays are blocked.</summary>
    void HandlePlayBlock();
}

/// <summary>A small game that the server decides. Its configuration is asked for once, and kept.</summary>
public abstract class MiniGameController<T> : AbstractController<T> where T : MiniGameController<T>, new()
{
    protected string m_apiPath = "", m_configFilePath = "";
    protected IMiniGameHandler m_handler = null!;

    protected void Initialize(IMiniGameHandler handler, string gameName, string apiPath)
    {
        (m_handler, m_apiPath) = (handler, apiPath);
        m_configFilePath = $"Configurations/MiniGameConfigurations/{gameName}/{handler.GetId()}/1/config";
    }

    /// <summary>The stored configuration; none when there is none that can be read.</summary>
    protected JSONNode GetDownloadedConfig() => ConfigurationController.Instance.LoadConfigurationFile(m_configFilePath);
    protected void SaveConfig(JSONNode config) => ConfigurationController.Instance.SaveConfigurationFile(m_configFilePath, config.ToString());

    /// <summary>An id for one play.</summary>
    public static string GenerateRequestID(string pid, string requestType) =>
        Convert.ToBase64String(Encoding.UTF8.GetBytes($"{Engine.Clock.UtcNow:yyyyMMddHHmmssfff}-{pid}-{requestType}"));
}
