// A product that wants to know where it came from derives from FactoryProduct.
#pragma once

#include "core/types/RecycleFactory.h"

template <class Product> struct FactoryProduct {
    const AbstractFactory<Product>* producer = nullptr;
    int productType = 0;
};

// None for a type that nobody registered.
template <class Product>
std::unique_ptr<Product> createMarked(const AbstractFactory<Product>& factory, int productType) {
    std::unique_ptr<Product> product = factory.create(productType);
    if (product) {
        product->producer = &factory;
        product->productType = productType;
    }
    return product;
}
