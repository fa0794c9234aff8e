namespace Duzu;

/// <summary>All configurations that the game ships with and the server can replace.</summary>
public sealed partial class ConfigurationController : AbstractController<ConfigurationController>
{
    public BaseConfiguration BaseConfiguration => field ??= Records.Read<BaseConfiguration>(Resources.ReadText($"Configurations/{PackedConfigurationVersions.BaseConfiguration}/BaseConfiguration", ".json"));
}
