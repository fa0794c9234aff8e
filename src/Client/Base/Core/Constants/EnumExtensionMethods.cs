using System.ComponentModel;
using System.Reflection;

namespace Duzu;

public static class EnumExtensionMethods
{
    /// <summary>The readable name of a kind of table.</summary>
    public static string GetDescription(this GameType value) =>
        typeof(GameType).GetField(value.ToString())?.GetCustomAttribute<DescriptionAttribute>()?.Description ?? value.ToString();
}
