using Source.Components.SwitchView;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components;

/// <summary>Where a player without a club looks round.</summary>
public sealed class ClubSearch : SwitchViewController
{
    public TextField? inputField;
    public ClubCard? clubCardPrefab;

    /// <summary>Says how many there are.</summary>
    public LocalizedText? results;
    public Box? previewHolder;

    /// <summary>Shown until the first answer, and when there is none.</summary>
    public SceneObject? loader, failed;

    private int _search;

    protected override void OnEnable() => FindClubs();

    protected override void OnActivated(bool wasInstant) => inputField?.Value = "";

    /// <summary>The same as the Return key.</summary>
    public void Submit() => SearchClubs(inputField!.Value);

    public void FindClubs() => SearchClubs("");

    public async void SearchClubs(string query)
    {
        var search = ++_search;
        loader?.SetActive(previewHolder!.SceneObject.Children.Count == 0);
        failed?.SetActive(false);
        var answer = await new SearchClubRequest(query).ForceRequestAsync();
        // Whoever types on wants to see what he typed last.
        if (!this.IsAlive() || search != _search) return;
        loader?.SetActive(false);
        if (answer != null) Show(answer.Clubs);
        else failed?.SetActive(previewHolder!.SceneObject.Children.Count == 0);
    }

    private void Show(Club[] clubs)
    {
        previewHolder!.SceneObject.DestroyChildren();
        results?.SetReplacements("amount", clubs.Length.ToString(), "", "");
        foreach (var club in clubs) clubCardPrefab!.Copy(previewHolder.SceneObject).Club = club;
    }
}
