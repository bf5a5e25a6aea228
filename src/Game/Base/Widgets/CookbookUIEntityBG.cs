namespace Vantry.Game;

/// <summary>The page on which a recipe is shown.</summary>
public sealed class CookbookUIEntityBG : UISubViewLogic
{
    public CookbookUIEntityBG() => Add(new Surface("Page", Surfaces.Card, 6).Stretched());

    protected internal override void OnOpen(object? userData)
    {
        var recipe = (UIEntityItem)userData!;
        AttachToParent((UINode)recipe.Parent!);
        SiblingIndex = 0;
        Stretch();
        LocalScale = new Vector3(recipe.EntityUIScale, recipe.EntityUIScale, 1);
    }
}
