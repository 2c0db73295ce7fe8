using Engine;

// Classes of one name in two features, of which the second one's name begins like the first one's.
namespace Tests.Scenes.Ponds
{
    public sealed class Swan : Component;
}

namespace Tests.Scenes.PondsFrozen
{
    public sealed class Swan : Component;
}
