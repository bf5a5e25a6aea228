namespace Vantry.Engine;

public partial class Node
{
    /// <summary>The node at a path of names below this one, such as "Center/0/parent", or null. "" is the node itself.</summary>
    public Node? Find(ReadOnlySpan<char> path)
    {
        var node = this;
        while (!path.IsEmpty && node != null)
        {
            int end = path.IndexOf('/');
            var name = end < 0 ? path : path[..end];
            path = end < 0 ? default : path[(end + 1)..];
            Node? next = null;
            foreach (var child in node.m_Children)
            {
                if (name.SequenceEqual(child.Name))
                {
                    next = child;
                    break;
                }
            }

            node = next;
        }

        return node;
    }

    public T? Find<T>(ReadOnlySpan<char> path)
        where T : class => Find(path)?.Get<T>();

    /// <summary>The node itself if it is of this type, otherwise the first behaviour of this type that it carries.</summary>
    public T? Get<T>()
        where T : class
    {
        if (this is T self)
        {
            return self;
        }

        foreach (var behaviour in m_Behaviours)
        {
            if (behaviour is T found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>The first object of this type on the node or below it, depth first.</summary>
    public T? GetInChildren<T>(bool alsoInactive = false)
        where T : class
    {
        if (Get<T>() is { } found)
        {
            return found;
        }

        foreach (var child in m_Children)
        {
            if ((alsoInactive || child.ActiveSelf) && child.GetInChildren<T>(alsoInactive) is { } below)
            {
                return below;
            }
        }

        return null;
    }

    /// <summary>Adds all objects of this type on the node and below it to the list.</summary>
    public void GetAllInChildren<T>(List<T> list, bool alsoInactive = false)
        where T : class
    {
        if (this is T self)
        {
            list.Add(self);
        }

        foreach (var behaviour in m_Behaviours)
        {
            if (behaviour is T found)
            {
                list.Add(found);
            }
        }

        foreach (var child in m_Children)
        {
            if (alsoInactive || child.ActiveSelf)
            {
                child.GetAllInChildren(list, alsoInactive);
            }
        }
    }

    /// <summary>The nearest object of this type on the node or above it.</summary>
    public T? GetInParent<T>()
        where T : class
    {
        for (var node = this; node != null; node = node.Parent)
        {
            if (node.Get<T>() is { } found)
            {
                return found;
            }
        }

        return null;
    }
}
