namespace Vantry.Game;

/// <summary>A question about an item, with its picture and name.</summary>
public sealed class DialogImageForm : DialogForm
{
    protected override void Fill(DialogParams param)
    {
        FillTexts(param, param.Title, param.Message, param.ItemName);
        ShowPicture(ItemParent, param.ItemEntityID);
    }
}
