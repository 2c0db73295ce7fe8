using Source.Components.Testing;
using Source.Components.TopBar;
using Source.Core.Frameworks;
using Source.Core.Localization;

namespace Source.Core;

/// <summary>The scene without pictures that holds the application object, its services and all features.</summary>
public static class AppScene
{
    private static readonly Type[] Services =
    [
        typeof(DataManager), typeof(Camera), typeof(Device), typeof(Config), typeof(LocalizationManager),
        typeof(TeaserManager), typeof(PriorityConfig), typeof(DevBarSummon), typeof(FlightLayer), typeof(Purse),
    ];

    public static void Build(Scene scene) => Build(scene, [typeof(ScenesManager), .. Features], StartUp.Mode.AutoLoadLobby,
        SceneFiles.LoadSettings<LogSettings>("app/log"), SceneFiles.LoadSettings<RuntimeFrameworkSettings>("app/services"));

    public static void Build(Scene scene, StartUp.Mode mode) => Build(scene, [typeof(ScenesManager), .. Features], mode);

    /// <param name="others">Component types beside the core's own services.</param>
    public static void Build(Scene scene, IEnumerable<Type> others, StartUp.Mode mode = StartUp.Mode.AutoLoadLobby,
        LogSettings? log = null, RuntimeFrameworkSettings? services = null)
    {
        // Nothing runs before all are there: the application object's hooks look for the others.
        var root = new SceneObject("App", scene: scene);
        root.SetActive(false);
        var app = root.AddComponent<App>();
        (app.startupMode, app.buildLogSettings) = (mode, log);
        if (services != null) app.runtimeFrameworkSettings = services;
        foreach (var type in Services.Concat(others)) Add(type, new SceneObject(NameOf(type), root));
        root.SetActive(true);
    }

    /// <summary>The game goes on without a feature that cannot even be made.</summary>
    private static void Add(Type type, SceneObject place)
    {
        try
        {
            place.AddComponent(type);
        }
        catch (Exception e) when (type.IsAssignableTo(typeof(IFeature)))
        {
            Log.Error($"Feature '{place.Name}' could not be made and is left out: {e.InnerException ?? e}", "startup");
            place.Destroy();
        }
    }

    // Features call their classes alike; their room's name tells them apart.
    private static string NameOf(Type type) => type.Name is "Feature" or "Event" ? type.Namespace!.Split('.')[^1] : type.Name;

    internal static IEnumerable<Type> Features => typeof(AppScene).Assembly.GetTypes()
        .Where(type => !type.IsAbstract && type.IsAssignableTo(typeof(IFeature)) && type.BaseType!.IsGenericType)
        .OrderBy(type => type.FullName, StringComparer.Ordinal);
}
