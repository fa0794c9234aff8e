namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The version of the texts that the server has added.</summary>
    public static int GlobalLqConfigVersion { get => globalLqConfigVersion_.Value; set => globalLqConfigVersion_.Value = value; }
    private static readonly CacheValue<int> globalLqConfigVersion_ = Of("DynamicLocalisationConfiguration", Number("tw:t:GlobalLqConfigVersion"));

    /// <summary>The chosen language; NONE while none has been chosen.</summary>
    public static Languages Language { get => language_.Value; set => language_.Value = value; }
    private static readonly CacheValue<Languages> language_ = Choice<Languages>("tw:t:user_configuration_locale", when: When.Changed);
}
